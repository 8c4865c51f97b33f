/*
 * Lists the names of map settings in sections on a dark page. The rows are plain texts: they hold
 * no values and can't be pressed. `outline` supplies the sections, and the page turns each into a
 * heading followed by its items.
 */
import { ScrollView, StyleSheet, Text } from 'react-native'
import { Container } from '@/components'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { color, size } from '@/styles'

/**
 * Each section is a tuple of its title and any number of items. As a function it asks `words()` at
 * each render and not just once at loading. The texts become React keys, so within one section no
 * text may occur twice, the title included.
 */
function outline(): [section: string, ...items: string[]][] {
  const { Analyst_Modules, Map_Settings, Workspace_Pages } = words()
  // The inner spreads only break up long lines; their names end up in the same flat section.
  return [
    [
      Map_Settings.BASIC_SETTING,
      ...[Map_Settings.MAP_NAME, Map_Settings.ROTATION_ANGLE, Workspace_Pages.COLOR_MODE],
      ...[Map_Settings.BACKGROUND_COLOR, Workspace_Pages.SMOOTH_TEXTS, Workspace_Pages.SMOOTH_LINES],
      ...[Map_Settings.FIX_SYMBOL_ANGLE, Map_Settings.FIX_TEXT_ANGLE, Map_Settings.FIX_TEXT_DIRECTION],
      ...[Map_Settings.SHOW_OVERLAYS, Workspace_Pages.SHOW_THEME_LEGEND],
      ...[Workspace_Pages.SHOW_STATUS_BAR, Workspace_Pages.SHOW_NAVIGATION_BAR],
    ],
    [
      Map_Settings.RANGE_SETTING,
      ...[Workspace_Pages.MAP_CENTER, Workspace_Pages.MAP_SCALE],
      ...[Map_Settings.FIX_SCALE_LEVEL, Workspace_Pages.VIEW_BOUNDS],
    ],
    [
      Map_Settings.COORDINATE_SYSTEM_SETTING,
      ...[Workspace_Pages.PROJECTION_SETTING, Analyst_Modules.PROJECTION_TRANSFORMATION],
    ],
    [Workspace_Pages.TOOL_SETTING, Workspace_Pages.TRACK_SETTING, Workspace_Pages.SELECTION_SETTING],
  ]
}

/** An outline of what a map can be set to. */
export const MapToolbarSetting = () => (
  <Container
    style={styles.page}
    headerProps={{
      title: words().Workspace_Pages.MAP_MAKING,
      headerStyle: styles.header,
      headerTitleStyle: styles.text,
      darkBackBtn: true,
    }}
  >
    <ScrollView>
      {outline().map(([section, ...items]) => [
        <Text key={section} role="heading" style={[styles.text, styles.section]}>
          {section}
        </Text>,
        ...items.map((item) => (
          <Text key={item} style={[styles.text, styles.item, { fontSize: size.fontSize.fontSizeMd }]}>
            {item}
          </Text>
        )),
      ])}
    </ScrollView>
  </Container>
)

/**
 * `item` has no font size of its own, because the row adds it from `size` at render.
 */
const styles = StyleSheet.create({
  page: { backgroundColor: color.black },
  header: { backgroundColor: color.black },
  text: { color: color.white },
  section: { padding: 16, fontSize: letters(18), fontWeight: '700' },
  item: { paddingVertical: 14, paddingHorizontal: 24, backgroundColor: color.black1 },
})
