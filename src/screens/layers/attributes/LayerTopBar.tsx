/*
 * Draws the buttons that belong to an attribute table: adding a field, going to a row and showing
 * a row's object on the map, with one more for the layers where tabsAction is given. It keeps no
 * state: the owner tells by flags what is possible now, and gets the presses through the actions.
 */
import { StyleSheet, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { ImageButton } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { letters } from '@/platform/letters'

/**
 * A flag that is left out counts as false, so its button carries a reason why not.
 */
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
  // Words and icons are fetched while rendering, so a later render takes up another language or
  // theme.
  const { Map_Attribute, Map_Label, Application } = words()
  const { icon_plus } = getPublicAssets().common
  const { attribute_location, icon_attribute_browse, rightbar_tool_select_layerlist } =
    getThemeAssets().attribute
  // An undefined whyNot means that the action is possible. The titles serve as React keys too, so
  // they have to differ from each other in each language.
  const buttons = [
    {
      title: Map_Attribute.ATTRIBUTE_FIELD_ADD,
      icon: icon_plus,
      action: props.addFieldAction,
      whyNot: props.canAddField ? undefined : Application.NO_FIELDS,
    },
    {
      title: Map_Attribute.ATTRIBUTE_LOCATION,
      icon: attribute_location,
      action: props.locateAction,
      whyNot: props.canLocated ? undefined : Application.ONE_ROW_ONLY,
    },
    {
      title: Map_Attribute.ATTRIBUTE_ASSOCIATION,
      icon: icon_attribute_browse,
      action: props.relateAction,
      whyNot: props.canRelated ? undefined : Application.CHOOSE_A_ROW,
    },
  ]
  // The button for the layers stands outside the list: it has no visible title, hence the label
  // for screen readers, and it is left out rather than given a reason.
  return (
    <View role="toolbar" style={styles.bar}>
      {props.tabsAction && (
        <ImageButton
          icon={rightbar_tool_select_layerlist}
          aria-label={Map_Label.LAYER}
          onPress={props.tabsAction}
          iconStyle={styles.icon}
          containerStyle={styles.button}
        />
      )}
      {buttons.map(({ title, icon, action, whyNot }) => (
        <ImageButton
          key={title}
          direction="row"
          icon={icon}
          title={title}
          whyNot={whyNot}
          onPress={action}
          iconStyle={styles.icon}
          titleStyle={styles.title}
          containerStyle={[styles.button, styles.wide]}
        />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  // What has no room beside the others stands below them.
  bar: {
    padding: 8,
    gap: 8,
    flexDirection: 'row',
    flexWrap: 'wrap',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  button: { minHeight: 46, paddingHorizontal: 8, borderRadius: 10, backgroundColor: look.held },
  wide: { flexGrow: 1, maxWidth: 260 },
  icon: { width: 24, height: 24 },
  title: { fontSize: letters(16), color: look.ink, fontWeight: '600' },
})
