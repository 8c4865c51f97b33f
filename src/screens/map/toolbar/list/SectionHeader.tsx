/*
 * Draws the header line of a list section from the section's own fields: an optional box for all
 * rows, icons and a title, an optional switch for system fields, and further buttons. It keeps no
 * state; what is selected or hidden comes in as props, and taps on the box, title and switch go
 * back to the list through callbacks. The action of extraData is the exception, as it is called
 * straight from here.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'
import { datasetIcon } from './datasetIcon'
import type { ToolbarListSection } from './section'

interface Props {
  section: ToolbarListSection
  isAllSelected: boolean
  /**
   * The switch reports the opposite: it is checked while the system fields are shown.
   */
  hidesSystemFields: boolean
  onPress(): void
  onSelectAll(): void
  onToggleSystemFields(): void
}

export function SectionHeader({ section, isAllSelected, hidesSystemFields, ...on }: Props) {
  const { title, image, datasetType, allSelectType, expressionType, buttons, extraData } = section
  const { common, mapTools } = getPublicAssets()
  const { fontSizeMd, fontSizeSm } = size.fontSize
  // Testing datasetType against undefined lets a code of 0 still draw its icon. A caption replaces
  // the title even when it is an empty string, because ?? passes over null and undefined alone.
  // The title of extraData becomes visible text where there is no image; beside an image it serves
  // as the label for screen readers.
  return (
    <View style={styles.header}>
      {allSelectType && (
        <Pressable
          role="checkbox"
          aria-checked={isAllSelected}
          aria-label={words().Profile.SELECT_ALL}
          onPress={on.onSelectAll}
          style={styles.button}
        >
          <Image source={isAllSelected ? common.icon_check : common.icon_uncheck} style={styles.icon} />
        </Pressable>
      )}
      {/* For fingers: whatever a header does, its button does, too. */}
      <Pressable role="heading" tabIndex={-1} onPress={on.onPress} style={styles.title}>
        {datasetType !== undefined && <Image source={datasetIcon(datasetType)} style={styles.icon} />}
        {image && <Image source={image} style={styles.icon} />}
        <Text numberOfLines={2} style={[styles.text, { fontSize: fontSizeMd }]}>
          {section.caption ?? title}
        </Text>
      </Pressable>
      {expressionType && (
        <Pressable
          role="switch"
          aria-checked={!hidesSystemFields}
          aria-label={words().Application.SYSTEM_FIELDS}
          onPress={on.onToggleSystemFields}
          style={styles.button}
        >
          <Image
            source={hidesSystemFields ? mapTools.tools_legend_on : mapTools.tools_legend_off}
            style={styles.icon}
          />
        </Pressable>
      )}
      {buttons}
      {extraData && (
        <Pressable
          role="button"
          aria-label={extraData.title}
          onPress={() => void extraData.action()}
          style={({ pressed }) => [styles.button, pressed && styles.held]}
        >
          {extraData.image && <Image source={extraData.image} style={styles.icon} />}
          {extraData.title && !extraData.image && (
            <Text style={[styles.extra, { fontSize: fontSizeSm }]}>{extraData.title}</Text>
          )}
        </Pressable>
      )}
    </View>
  )
}

/**
 * Heights of 100% fill the box around the header, which the list makes one row high. The title's
 * minWidth of 0 lets long text shrink and wrap instead of pushing the buttons out.
 */
const styles = StyleSheet.create({
  header: {
    height: '100%',
    paddingHorizontal: 8,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: look.held,
  },
  title: {
    flex: 1,
    minWidth: 0,
    height: '100%',
    gap: 10,
    paddingLeft: 8,
    flexDirection: 'row',
    alignItems: 'center',
  },
  text: { flex: 1, color: look.ink, fontWeight: '600', textAlign: 'left' },
  icon: { width: 28, height: 28 },
  button: {
    minWidth: 48,
    height: '100%',
    paddingHorizontal: 8,
    alignItems: 'center',
    justifyContent: 'center',
  },
  held: { opacity: 0.6 },
  extra: { color: look.ink, textDecorationLine: 'underline' },
})
