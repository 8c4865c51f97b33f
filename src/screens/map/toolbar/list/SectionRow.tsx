/*
 * Draws one row of a toolbar list, picking its name, second line, pictures and colours from
 * whichever fields the row holds. The list says whether rows can be ticked: then the row acts as a
 * checkbox with a box image, otherwise as a button that is coloured when chosen. The choice itself
 * lives in the row's data, so a tap just calls onPress, and a new look has to arrive with new
 * props.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { words } from '@/language'
import { color, size } from '@/styles'
import { dateText } from '@/utils/dateText'
import { isolated } from '@/utils/isolated'
import { shownName } from '@/utils/shownName'
import { datasetIcon } from './datasetIcon'
import type { RowInfo, ToolbarRow } from './section'

/** File lists write moments as "2027年01月31日  09:05:00". */
function timeText(time = ''): string {
  // The example yields [2027, 1, 31, 9, 5, 0]. Date counts months from 0, hence month - 1, and
  // takes the parts as local time. Text without both a year and a month, such as an empty string,
  // comes back unchanged.
  const [year, month, ...rest] = (time.match(/\d+/g) ?? []).map(Number)
  return year && month ? dateText(new Date(year, month - 1, ...rest).getTime()) : time
}

/**
 * The first two kinds return early, which leaves the dataset kind with its two coordinate systems.
 * Empty ones drop out; when both are empty the result is an empty string, which the row then omits
 * as well.
 */
function infoText(info: RowInfo): string {
  const { LATEST, FIELD_TYPE, GEOGRAPHIC_COORDINATE_SYSTEM, PROJECTED_COORDINATE_SYSTEM } = words().Prompt
  if (info.infoType === 'mtime') return `${LATEST}${timeText(info.lastModifiedDate)}`
  if (info.infoType === 'fieldType') return `${FIELD_TYPE}${info.fieldType}`
  const { geoCoordSysType, prjCoordSysType } = info
  return [
    geoCoordSysType && `${GEOGRAPHIC_COORDINATE_SYSTEM}${isolated(geoCoordSysType)}`,
    prjCoordSysType && `${PROJECTED_COORDINATE_SYSTEM}${isolated(prjCoordSysType)}`,
  ]
    .filter(Boolean)
    .join(', ')
}

interface Props {
  row: ToolbarRow
  /** It has a box to tick. */
  isSelectable: boolean
  onPress(): void
}

export function SectionRow({ row, isSelectable, onPress }: Props) {
  const { name, title, image, datasetType, datasetName, isSelected = false, colorScheme, rightView } = row
  const { icon_check, icon_uncheck } = getPublicAssets().common
  // Where there are boxes, the tick shows the choice, so the coloured ground is kept for lists
  // without them.
  const isMarked = isSelected && !isSelectable
  const ink = isMarked && styles.onMark
  const isByHand = row.key === 'USER_DEFINE'
  // || skips empty strings: a row with name '' and title 'Roads' is called Roads.
  const named = name || title || datasetName || row.expression || row.colorSchemeName || row.fileName
  // Unlike the names above, an empty caption would win here, since ?? replaces just null and
  // undefined.
  const main = shownName(row.caption ?? named ?? '')
  // The expression appears here unless it already serves as the name, so it is not shown twice.
  const second = [
    row.expression !== named && row.expression,
    row.subTitle && `${words().Prompt.LATEST}${timeText(row.subTitle)}`,
    row.info && infoText(row.info),
  ].filter(Boolean)
  return (
    <ListRow
      role={isSelectable ? 'checkbox' : 'button'}
      aria-checked={isSelectable ? isSelected : undefined}
      aria-pressed={isMarked || undefined}
      aria-label={main}
      onPress={onPress}
      style={[styles.row, isMarked && styles.marked]}
    >
      {isSelectable && <Image source={isSelected ? icon_check : icon_uncheck} style={styles.icon} />}
      {image && <Image source={image} style={styles.icon} />}
      {datasetType !== undefined && <Image source={datasetIcon(datasetType)} style={styles.icon} />}
      <View style={[styles.texts, isByHand && styles.besideEachOther]}>
        <Text
          numberOfLines={1}
          style={[styles.main, { fontSize: size.fontSize.fontSizeMd }, ink, isByHand && styles.whole]}
        >
          {main}
        </Text>
        {second.length > 0 && (
          <Text numberOfLines={2} style={[styles.second, { fontSize: size.fontSize.fontSizeXs }, ink]}>
            {second.join(' · ')}
          </Text>
        )}
        {colorScheme && <Image source={colorScheme} resizeMode="stretch" style={styles.scheme} />}
        {row.colors && (
          <View style={styles.scheme}>
            {row.colors.map((part, place) => (
              <View key={place} style={[styles.part, { backgroundColor: part }]} />
            ))}
          </View>
        )}
      </View>
      {rightView}
    </ListRow>
  )
}

/**
 * Colour parts share the strip equally: three colours take a third each. For the USER_DEFINE row
 * the name keeps its full width and the strip beside it shrinks.
 */
const styles = StyleSheet.create({
  row: { height: '100%' },
  marked: { backgroundColor: color.accent },
  icon: { width: 30, height: 30 },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  besideEachOther: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  whole: { flexShrink: 0 },
  main: { flexShrink: 1, color: look.ink, textAlign: 'left' },
  second: { color: look.quiet, textAlign: 'left' },
  onMark: { color: '#FFFFFF' },
  scheme: { width: '100%', height: 16, flexDirection: 'row', flexShrink: 1 },
  part: { flex: 1 },
})
