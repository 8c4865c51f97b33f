/*
 * Edits how one class of a theme, or the layer itself, is drawn. The stored style is read into a
 * form of hex colours and plain numbers, the rows change that form, and confirming builds a new
 * GeoStyle from it for the same target. The dataset type decides which rows appear, and a CAD type
 * first offers three kinds to pick from. Nothing reaches the target before it is confirmed, so a
 * reset just reads the stored style again.
 */
import { useState } from 'react'
import {
  DatasetType,
  GeoStyle,
  heldStyle,
  readStyle,
  type ThemeRangeItem,
  type ThemeUniqueItem,
} from '@/bridge/EngineBridge'
import { Container, Row } from '@/components'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { FormButtons, Rows } from './ThemeRows'
import { hexOf, partsOf, type ThemeParams } from './themeForm'

interface Params extends ThemeParams {
  /** Without one the layer itself is styled. */
  item?: InstanceType<typeof ThemeRangeItem> | InstanceType<typeof ThemeUniqueItem>
  /**
   * Runs once the style is set on its target, before the map is redrawn.
   */
  cb?(): void
  /**
   * A dataset type that goes before the layer's own. CAD opens the list of kinds.
   */
  type?: number
}

interface Form {
  fill: string
  line: string
  width: number
  marker: number
}

/**
 * Stands in until a style has been read. Its zeros for width and marker make `confirm` leave those
 * two unset.
 */
const plain: Form = { fill: '#ffffff', line: '#ffffff', width: 0, marker: 0 }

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
  const [kind] = useRead(async () => (await layer?.getDataset())?.getType(), [layer])
  const [chosen, setType] = useState(given)
  // A picked or given type wins. Without either, the type is undefined until the dataset has
  // answered, and no rows are shown.
  const type = chosen ?? kind
  const [form = plain, read, setForm] = useRead(
    async (): Promise<Form> => {
      const held = await (item ?? (await layer?.getAdditionalSetting()))?.getStyle()
      // A target without a style counts as a failed read, so it ends in the error handler below
      // and not in a form of made-up values.
      if (!held) throw new Error('The layer has no style')
      const style = await readStyle(held as GeoStyle)
      return {
        fill: hexOf(style.getFillForeColor()),
        line: hexOf(style.getLineColor()),
        width: style.getLineWidth() ?? 0.1,
        marker: style.getMarkerSize() ?? 1,
      }
    },
    [layer, item],
    (error) => tellFailure(words().Workspace_Tools.NOT_LOADED, error),
  )
  // Merges into the latest form and not the one of this render, because the colour picker calls
  // back later, from another page.
  const change = (changes: Partial<Form>) => setForm((last = plain) => ({ ...last, ...changes }))

  async function confirm() {
    const style = new GeoStyle()
    style.setLineColor(...partsOf(form.line))
    style.setFillForeColor(...partsOf(form.fill))
    // A zero is not written, so the new GeoStyle keeps its own width. The marker size below works
    // the same way.
    if (form.width > 0) style.setLineWidth(form.width)
    if (form.marker > 0) style.setMarkerSize(form.marker)
    const target = item ?? (await layer?.getAdditionalSetting())
    if (!target) return Toast.show(Prompt.SETTING_FAILED)
    // Has to finish before the refresh, which would otherwise draw the old style.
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
          cb: (next: string) => change({ [key]: next }),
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
      value={form[key]}
      getValue={(next) => change({ [key]: next })}
    />
  )
  // Functions and not elements, so that just the rows listed in `rowsOf` for this type are built.
  const rows = {
    fill: () => color('fill', Workspace_Pages.FILL_COLOR),
    line: () =>
      color('line', type === DatasetType.REGION ? Workspace_Pages.BORDER_COLOR : Map_Main_Menu.STYLE_COLOR),
    width: () => number('width', Map_Main_Menu.STYLE_LINE_WIDTH, 0.1),
    marker: () => number('marker', Map_Main_Menu.STYLE_SYMBOL_SIZE, 1),
  }
  const isMixed = type === DatasetType.CAD
  // True after a kind was picked from the CAD list. Given CAD and a tap on the line kind, `type`
  // is LINE, and going back returns to the list instead of leaving the page.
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
      {!isMixed && <FormButtons confirm={confirm} reset={() => void read()} />}
    </Container>
  )
}
