/*
 * Edits the theme that writes a text at each object of a layer. The form is filled from the
 * layer's own label theme, or from start values with a newly created theme. Changes stay in the
 * form, beside the theme object, until the user confirms; only then are they written to the theme
 * and committed. A reset reads everything again and so replaces what was changed in the form.
 */
import { ScrollView } from 'react-native'
import {
  heldStyle,
  readStyle,
  TextAlignment,
  TextStyle,
  ThemeLabel,
  unpackColor,
} from '@/bridge/EngineBridge'
import { Row } from '@/components'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { commitTheme } from './commitTheme'
import { ownTheme } from './ownTheme'
import { ExpressionRow, FontRow, FormButtons, Rows } from './ThemeRows'
import { hexOf, partsOf, type ThemeParams } from './themeForm'

/**
 * Each name is also the key of its translation. The order matters: the radio group has three
 * columns, so every three entries make one row, from top to bottom.
 */
const alignments = [
  ['TOP_LEFT', TextAlignment.TOPLEFT],
  ['TOP_CENTER', TextAlignment.TOPCENTER],
  ['TOP_RIGHT', TextAlignment.TOPRIGHT],
  ['MIDDLE_LEFT', TextAlignment.MIDDLELEFT],
  ['MIDDLE_CENTER', TextAlignment.MIDDLECENTER],
  ['MIDDLE_RIGHT', TextAlignment.MIDDLERIGHT],
  ['BOTTOM_LEFT', TextAlignment.BOTTOMLEFT],
  ['BOTTOM_CENTER', TextAlignment.BOTTOMCENTER],
  ['BOTTOM_RIGHT', TextAlignment.BOTTOMRIGHT],
] as const
/**
 * The form for a layer without a label theme, and the source of single values that a style lacks.
 */
const first = {
  ...{ expression: 'OVUSERID', font: '微软雅黑', size: 10, color: '#0000FF' },
  alignment: TextAlignment.MIDDLECENTER as number,
}

/**
 * Without a style the whole start form is used, its expression included. An empty font name or a
 * height of 0 also gives way to the start value, but an alignment of 0 is kept, since `??`
 * replaces only null and undefined.
 */
async function formOf(theme: InstanceType<typeof ThemeLabel>): Promise<typeof first> {
  const style = await theme.getStyle()
  if (!style) return first
  const { FontName, FontHeight, Alignment, ForeColor } = await readStyle(style)
  const color = unpackColor(ForeColor)
  return {
    expression: String((await theme.getLabelExpression()) ?? ''),
    font: FontName || first.font,
    size: FontHeight || first.size,
    color: color ? hexOf(color) : first.color,
    alignment: Alignment ?? first.alignment,
  }
}

/** Each object bears a text. */
export function ThemeLabelView(params: ThemeParams) {
  const { Workspace_Pages, Map_Main_Menu } = words()
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, and anew when the form is reset
  const [found, begin, setFound] = useRead(async () => {
    const own = await ownTheme(ThemeLabel, params)
    return {
      theme: own ?? (await new ThemeLabel().createObj()),
      form: own ? await formOf(own) : first,
    }
  }, [])
  const { theme, form } = found ?? { form: first }
  const { expression, font, size, color, alignment } = form
  // Builds on the latest form and not on the one of this render, so changes in quick succession
  // don't undo each other. Before the first read has ended there is nothing to change, and the
  // call has no effect.
  const change = (changes: Partial<typeof first>) =>
    setFound((last) => last && { ...last, form: { ...last.form, ...changes } })

  // A missing expression stops here, before the theme is touched. The style is filled completely
  // before it is held and given to the theme, and the commit comes last so that it takes in both.
  async function confirm() {
    if (!expression) return Toast.show(Workspace_Pages.CHOOSE_EXPRESSION)
    const style = new TextStyle()
    await style.setFontName(font)
    await style.setFontWidth(size)
    await style.setFontHeight(size)
    await style.setAlignment(alignment)
    await style.setForeColor(...partsOf(color))
    await theme?.setLabelExpression(expression)
    await theme?.setStyle(await heldStyle(style))
    await commitTheme(params, theme)
  }
  const askForColor = () =>
    NavigationService.navigate('ColorPickerPage', {
      defaultColor: color,
      cb: (next: string) => change({ color: next }),
    })
  return (
    <ScrollView>
      <Rows>
        <ExpressionRow
          layer={params.layer}
          value={expression}
          choose={(next) => change({ expression: next })}
        />
        <FontRow value={font} choose={(next) => change({ font: next })} />
        <Row
          type="radio_group"
          title={Workspace_Pages.ALIGNMENT}
          radioColumn={3}
          radioArr={alignments.map(([name, value]) => ({ title: Workspace_Pages[name], value }))}
          defaultValue={alignment}
          getValue={({ value }) => change({ alignment: Number(value) })}
        />
        <Row
          type="choose_number"
          title={Map_Main_Menu.STYLE_FONT_SIZE}
          minValue={8}
          maxValue={150}
          value={size}
          getValue={(next) => change({ size: next })}
        />
        <Row type="text_btn" title={Workspace_Pages.TEXT_COLOR} value={color} getValue={askForColor} />
      </Rows>
      <FormButtons confirm={confirm} reset={() => void begin()} />
    </ScrollView>
  )
}
