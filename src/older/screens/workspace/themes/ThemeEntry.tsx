/*
 * Offers the kinds of theme for a layer and opens the editor of the one pressed. Both pages share
 * one table: the first passes its key on as `title`, and the second finds the editor by it. The
 * user sees the translated name instead of the key.
 */
import { View } from 'react-native'
import { Container } from '@/components'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { KindRow } from '../KindRow'
import { ThemeLabelView } from './ThemeLabelView'
import { ThemeRangeView } from './ThemeRangeView'
import { ThemeUniqueView } from './ThemeUniqueView'
import type { ThemeParams } from './themeForm'

/** By the names that callers open them with, whatever the user's language. */
const editors = {
  单值专题图: [ThemeUniqueView, 'UNIQUE_THEME'],
  分段设色专题图: [ThemeRangeView, 'RANGE_THEME'],
  标签专题图: [ThemeLabelView, 'LABEL_THEME'],
} as const

/** Which kind of theme a layer gets. */
export function ThemeEntry(params: ThemeParams) {
  return (
    <Container headerProps={{ title: words().Workspace_Pages.THEMATIC_MAP }}>
      {Object.entries(editors).map(([title, [, name]]) => (
        <KindRow
          key={title}
          name={words().Workspace_Pages[name]}
          onPress={() => NavigationService.navigate('ThemeEdit', { ...params, title })}
        />
      ))}
    </Container>
  )
}

/**
 * For 标签专题图 the table gives `ThemeLabelView` and the heading for `LABEL_THEME`. A title that isn't
 * in the table becomes the heading itself, above an empty view.
 */
export function ThemeEdit({ title, ...params }: ThemeParams & { title: string }) {
  const [Editor, name] = editors[title as keyof typeof editors] ?? []
  return (
    <Container headerProps={{ title: name ? words().Workspace_Pages[name] : title }}>
      {Editor ? <Editor {...params} /> : <View />}
    </Container>
  )
}
