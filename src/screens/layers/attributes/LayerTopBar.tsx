import { type ImageSourcePropType, ScrollView, StyleSheet } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { ImageButton } from '@/components'
import { look } from '@/components/look'
import { words } from '@/components/words'

export interface LayerTopBarProps {
  canAddField?: boolean
  canLocated?: boolean
  canRelated?: boolean
  addFieldAction(): void
  locateAction(): void
  relateAction(): void
  /** Leads to the other layers of a selection. */
  tabsAction?: () => void
}

/** What can be done with an attribute table. */
export function LayerTopBar(props: LayerTopBarProps) {
  const { Map_Attribute, Map_Label } = words()
  const { icon_plus } = getPublicAssets().common
  const { attribute_location, icon_attribute_browse, rightbar_tool_select_layerlist } =
    getThemeAssets().attribute
  const button = (
    title: string,
    icon: ImageSourcePropType,
    onPress: () => void,
    enabled = false,
    isPicture = false,
  ) => (
    <ImageButton
      key={title}
      direction="row"
      icon={icon}
      title={isPicture ? undefined : title}
      aria-label={title}
      enabled={enabled}
      onPress={onPress}
      iconStyle={styles.icon}
      titleStyle={styles.title}
      containerStyle={[styles.button, !isPicture && styles.wide]}
    />
  )
  return (
    <ScrollView
      horizontal
      role="toolbar"
      showsHorizontalScrollIndicator={false}
      style={styles.bar}
      contentContainerStyle={styles.buttons}
    >
      {props.tabsAction &&
        button(Map_Label.LAYER, rightbar_tool_select_layerlist, props.tabsAction, true, true)}
      {button(Map_Attribute.ATTRIBUTE_FIELD_ADD, icon_plus, props.addFieldAction, props.canAddField)}
      {button(Map_Attribute.ATTRIBUTE_LOCATION, attribute_location, props.locateAction, props.canLocated)}
      {button(
        Map_Attribute.ATTRIBUTE_ASSOCIATION,
        icon_attribute_browse,
        props.relateAction,
        props.canRelated,
      )}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  bar: { flexGrow: 0, borderBottomWidth: 1, borderBottomColor: look.line },
  buttons: { minWidth: '100%', padding: 8, gap: 8 },
  button: { minHeight: 46, paddingHorizontal: 12, borderRadius: 10, backgroundColor: look.held },
  wide: { flexGrow: 1, maxWidth: 260 },
  icon: { width: 24, height: 24 },
  title: { fontSize: 16, color: look.ink, fontWeight: '600' },
})
