/*
 * Shows a list of fonts, colours, colour schemes or dataset fields, as `type` says, and hands the
 * pressed row to the caller before going back. Fixed lists are ready at once, while fields are
 * read from the layer's dataset and appear when they have come.
 */
import { ScrollView } from 'react-native'
import { ColorGradientType, type Layer } from '@/bridge/EngineBridge'
import { Container } from '@/components'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { KindRow } from '../KindRow'

export interface Choice {
  /**
   * Serves as the visible name, the React key and the chosen value, so it must be unique within a
   * list.
   */
  key: string
  value?: number
  data?: unknown
}

const fonts = ['宋体', '幼圆', '黑体', '华文新魏', '微软雅黑'].map((key) => ({ key }))
const fontColors = ['#FF0000', '#00FF00', '#0000FF', '#fa575c', '#4BA0FF'].map((key) => ({ key }))
const schemes = Object.entries(ColorGradientType).map(([key, value]) => ({ key, value }))

interface ChoosePageProps {
  type: string
  /** Whose fields are offered for an expression. */
  layer?: Layer
  cb(row: Choice): void
}

/** A font, a colour, colours or a field to choose. */
export function ChoosePage({ type, layer, cb }: ChoosePageProps) {
  // Hooks must run on every render, so the type is checked inside the read and not around it.
  // Without a layer or a vector the list stays empty.
  const [fields = []] = useRead(async (): Promise<Choice[]> => {
    if (type !== 'expression') return []
    const vector = await (await layer?.getDataset())?.toDatasetVector()
    return ((await vector?.getFieldInfos()) ?? []).map((data) => ({ key: data.name, data }))
  }, [type, layer])

  const { THEME_FONT, THEME_COLOR, THEME_EXPRESSION } = words().Map_Main_Menu
  const kinds: Record<string, [title: string, rows: Choice[]]> = {
    font: [THEME_FONT, fonts],
    fontColor: [THEME_FONT, fontColors],
    color: [THEME_COLOR, schemes],
    expression: [THEME_EXPRESSION, fields],
  }
  // An unknown type gets the fonts.
  const [title, rows] = kinds[type] ?? [THEME_FONT, fonts]
  function choose(row: Choice) {
    cb?.(row)
    NavigationService.goBack('ChoosePage')
  }
  return (
    <Container headerProps={{ title }}>
      <ScrollView>
        {rows.map((row) => (
          <KindRow key={row.key} name={row.key} onPress={() => choose(row)} />
        ))}
      </ScrollView>
    </Container>
  )
}
