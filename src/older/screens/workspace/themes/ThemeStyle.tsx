import { useEffect, useState } from 'react'
import {
  DatasetType,
  GeoStyle,
  heldStyle,
  readStyle,
  type ThemeRangeItem,
  type ThemeUniqueItem,
} from '@/bridge/EngineBridge'
import { Container, Row } from '@/components'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FormButtons, Rows } from './ThemeRows'
import { hexOf, partsOf, type ThemeParams } from './themeForm'

interface Params extends ThemeParams {
  /** Without one the layer itself is styled. */
  item?: InstanceType<typeof ThemeRangeItem> | InstanceType<typeof ThemeUniqueItem>
  cb?(): void
  type?: number
}

interface Form {
  fill: string
  line: string
  width: number
  marker: number
}

/** Which rows a kind of dataset has. */
const rowsOf: Record<number, readonly (keyof Form)[]> = {
  [DatasetType.POINT]: ['line', 'marker'],
  [DatasetType.LINE]: ['line', 'width'],
  [DatasetType.REGION]: ['fill', 'width', 'line'],
}
const kinds = [
  ['POINT_STYLE', DatasetType.POINT],
  ['LINE_STYLE', DatasetType.LINE],
  ['FILL_STYLE', DatasetType.REGION],
] as const

/** How a class of a theme, or a layer, is drawn. */
export function ThemeStyle({ layer, map, item, cb, type: given }: Params) {
  const { Workspace_Pages, Prompt, Map_Main_Menu, Map_Layer } = words()
  const [type, setType] = useState(given)
  const [form, setForm] = useState<Form>({ fill: '#ffffff', line: '#ffffff', width: 0, marker: 0 })
  const [start, setStart] = useState(form)

  useEffect(() => {
    async function read() {
      const kind = await (await layer?.getDataset())?.getType()
      setType((now) => now ?? kind)
      const held = await (item ?? (await layer?.getAdditionalSetting()))?.getStyle()
      if (!held) return Toast.show(words().Workspace_Tools.NOT_LOADED)
      const style = await readStyle(held as GeoStyle)
      const read = {
        fill: hexOf(style.getFillForeColor()),
        line: hexOf(style.getLineColor()),
        width: style.getLineWidth() ?? 0.1,
        marker: style.getMarkerSize() ?? 1,
      }
      setForm(read)
      setStart(read)
    }
    void read()
  }, [layer, item])

  async function confirm() {
    const style = new GeoStyle()
    style.setLineColor(...partsOf(form.line))
    style.setFillForeColor(...partsOf(form.fill))
    if (form.width > 0) style.setLineWidth(form.width)
    if (form.marker > 0) style.setMarkerSize(form.marker)
    const target = item ?? (await layer?.getAdditionalSetting())
    if (!target) return Toast.show(Prompt.SETTING_FAILED)
    await target.setStyle(await heldStyle(style))
    cb?.()
    await map?.refresh()
    NavigationService.goBack('ThemeStyle')
    Toast.show(Prompt.SETTING_SUCCESS)
  }
  const color = (key: 'fill' | 'line', title: string) => (
    <Row
      key={key}
      type="text_btn"
      title={title}
      value={form[key]}
      getValue={() =>
        NavigationService.navigate('ColorPickerPage', {
          defaultColor: form[key],
          cb: (next: string) => setForm((now) => ({ ...now, [key]: next })),
        })
      }
    />
  )
  const number = (key: 'width' | 'marker', title: string, step: number) => (
    <Row
      key={key}
      type="choose_number"
      title={title}
      unit="mm"
      minValue={step}
      commonDifference={step}
      defaultValue={form[key]}
      getValue={(next) => setForm((now) => ({ ...now, [key]: next }))}
    />
  )
  const rows = {
    fill: () => color('fill', Workspace_Pages.FILL_COLOR),
    line: () =>
      color('line', type === DatasetType.REGION ? Workspace_Pages.BORDER_COLOR : Map_Main_Menu.STYLE_COLOR),
    width: () => number('width', Map_Main_Menu.STYLE_LINE_WIDTH, 0.1),
    marker: () => number('marker', Map_Main_Menu.STYLE_SYMBOL_SIZE, 1),
  }
  const isMixed = type === DatasetType.CAD
  const wasMixed = given === DatasetType.CAD && !isMixed
  return (
    <Container
      headerProps={{
        title: Map_Layer.LAYERS_LAYER_STYLE,
        ...(wasMixed && { backAction: () => setType(DatasetType.CAD) }),
      }}
    >
      <Rows>
        {isMixed
          ? kinds.map(([name, kind]) => (
              <Row
                key={name}
                type="text_btn"
                title={Workspace_Pages[name]}
                value=""
                getValue={() => setType(kind)}
              />
            ))
          : (rowsOf[type ?? -1] ?? []).map((key) => rows[key]())}
      </Rows>
      {!isMixed && <FormButtons confirm={confirm} reset={() => setForm(start)} />}
    </Container>
  )
}
