/*
 * Offers the kinds of theme as a list and opens the editor for the one picked. The title of the
 * tapped row travels as a page parameter with the rest of the parameters, and the edit page uses
 * it both as its heading and to look up the editor.
 */
import { View } from 'react-native'
import { Container } from '@/components'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageParams } from '@/utils/navigation/page'
import { KindRow } from '../KindRow'
import { ThemeLabelView } from './ThemeLabelView'
import { ThemeRangeView } from './ThemeRangeView'
import { ThemeUniqueView } from './ThemeUniqueView'
import type { ThemeParams } from './themeForm'

/**
 * The keys are row labels, page titles and lookup keys at once, so renaming one here changes all
 * three together.
 */
const editors = {
  单值专题图: ThemeUniqueView,
  分段设色专题图: ThemeRangeView,
  标签专题图: ThemeLabelView,
}

/** Which kind of theme a layer gets. */
export function ThemeEntry() {
  const params = usePageParams<ThemeParams>()
  return (
    <Container headerProps={{ title: '专题图' }}>
      {Object.keys(editors).map((title) => (
        <KindRow
          key={title}
          name={title}
          onPress={() => NavigationService.navigate('ThemeEdit', { ...params, title })}
        />
      ))}
    </Container>
  )
}

export function ThemeEdit() {
  const { title = '', ...params } = usePageParams<ThemeParams & { title: string }>()
  // A title without an entry, such as the empty default, finds no editor, and the page then shows
  // an empty view.
  const Editor = editors[title as keyof typeof editors]
  return (
    <Container headerProps={{ title }}>
      {Editor ? <Editor {...(params as ThemeParams)} /> : <View />}
    </Container>
  )
}
