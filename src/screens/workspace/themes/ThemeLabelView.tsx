/*
 * Edits a label theme: the expression that gives the text, and the font, size, colour and
 * alignment it is drawn with. On opening and on reset the form is filled from the layer's own
 * theme if there is one, otherwise from defaults. Changes stay in the form until the user
 * confirms; then a new text style is built, set on the theme and committed.
 */
import { useEffect, useState } from 'react'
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
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { commitTheme } from './commitTheme'
import { ownTheme } from './ownTheme'
import { ExpressionRow, FontRow, FormButtons, Rows } from './ThemeRows'
import { hexOf, partsOf, type ThemeParams } from './themeForm'

/**
 * Listed row by row from top left to bottom right, so the three radio columns form a grid that
 * mirrors the positions.
 */
const alignments = [
  ['左上', TextAlignment.TOPLEFT],
  ['中上', TextAlignment.TOPCENTER],
  ['右上', TextAlignment.TOPRIGHT],
  ['左中', TextAlignment.MIDDLELEFT],
  ['中心', TextAlignment.MIDDLECENTER],
  ['右中', TextAlignment.MIDDLERIGHT],
  ['左下', TextAlignment.BOTTOMLEFT],
  ['中下', TextAlignment.BOTTOMCENTER],
  ['右下', TextAlignment.BOTTOMRIGHT],
] as const
/**
 * Stands in for a missing theme, and for single style values that can't be read.
 */
const first = {
  ...{ expression: 'OVUSERID', font: '微软雅黑', size: 10, color: '#0000FF' },
  alignment: TextAlignment.MIDDLECENTER as number,
}

/** Each object bears a text. */
export function ThemeLabelView(params: ThemeParams) {
  const [form, setForm] = useState(first)
  const [theme, setTheme] = useState<InstanceType<typeof ThemeLabel>>()
  const { expression, font, size, color, alignment } = form

  async function begin() {
    const own = await ownTheme(ThemeLabel, params)
    // Without a theme of its own the layer gets a fresh one, so confirm has an object to write to
    // either way.
    setTheme(own ?? (await new ThemeLabel().createObj()))
    const style = await own?.getStyle()
    if (!own || !style) return setForm(first)
    // Font name and width fall back when empty or zero, so a width of 0 becomes size 10. Alignment
    // falls back only when it is null or undefined, so a 0 is kept.
    const { FontName, FontWidth, Alignment, ForeColor } = await readStyle(style)
    const color = unpackColor(ForeColor)
    setForm({
      expression: String((await own.getLabelExpression()) ?? ''),
      font: FontName || first.font,
      size: FontWidth || first.size,
      color: color ? hexOf(color) : first.color,
      alignment: Alignment ?? first.alignment,
    })
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once
  useEffect(() => void begin(), [])

  async function confirm() {
    // Checked first, because begin can leave the expression empty when the theme has none.
    if (!expression) return Toast.show('请选择表达式')
    const style = new TextStyle()
    await style.setFontName(font)
    await style.setFontWidth(size)
    // Width and height both get the one size of the form, and begin reads it back from the width
    // alone.
    await style.setFontHeight(size)
    await style.setAlignment(alignment)
    await style.setForeColor(...partsOf(color))
    await theme?.setLabelExpression(expression)
    // The style is filled completely before it is wrapped and handed over, and the theme has both
    // expression and style before the commit.
    await theme?.setStyle(await heldStyle(style))
    await commitTheme(params, theme)
  }
  const askForColor = () =>
    NavigationService.navigate('ColorPickerPage', {
      defaultColor: color,
      // The picker answers later, from another page, so the colour is merged into the form as it
      // is then, not as it was when the picker opened.
      cb: (next: string) => setForm((now) => ({ ...now, color: next })),
    })
  return (
    <ScrollView>
      <Rows>
        <ExpressionRow
          layer={params.layer}
          value={expression}
          choose={(next) => setForm({ ...form, expression: next })}
        />
        <FontRow value={font} choose={(next) => setForm({ ...form, font: next })} />
        <Row
          type="radio_group"
          title="对齐方式"
          radioColumn={3}
          radioArr={alignments.map(([title, value]) => ({ title, value }))}
          defaultValue={alignment}
          getValue={({ value }) => setForm({ ...form, alignment: Number(value) })}
        />
        <Row
          type="choose_number"
          title="字号"
          minValue={8}
          maxValue={150}
          defaultValue={size}
          getValue={(next) => setForm({ ...form, size: next })}
        />
        <Row type="text_btn" title="文本颜色" value={color} getValue={askForColor} />
      </Rows>
      <FormButtons confirm={confirm} reset={() => void begin()} />
    </ScrollView>
  )
}
