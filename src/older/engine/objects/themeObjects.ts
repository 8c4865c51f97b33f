/*
 * Lets callers build or change a theme as a draft and then show it as a new layer. A draft comes
 * from a layer's theme, from the values of a dataset, or empty for labels; its classes are handed
 * out under ids of their own. Setters work on the draft, and the map sees nothing of it until
 * addThemeLayer turns it into an ObjectTheme. Drafts and items are let go when the map is
 * replaced. Ranges need care: a draft keeps ends of classes, while a shown theme keeps only the
 * breaks between them.
 */
import { type DatasetKind, DatasetType } from '@/engine/codes/DatasetType'
import { RangeMode } from '@/engine/codes/RangeMode'
import { DataError } from '@/engine/data/DataError'
import type { DatasetRef } from '@/engine/data/types'
import { defaultStyle } from '@/engine/document/defaultStyle'
import type { TextStyle } from '@/engine/document/style'
import { styledBy, styleText } from '@/engine/document/styleRecord'
import { endsOf } from '@/engine/theme/classBreaks'
import { rangeClassesOf, valueClassesOf } from '@/engine/theme/makeClasses'
import { newLabel } from '@/engine/theme/newLabel'
import { rampOf } from '@/engine/theme/rampOf'
import { ThemeData } from '@/engine/theme/ThemeData'
import { themedLayer } from '@/engine/theme/themedLayer'
import type { ClassMethod, ColorScheme, ObjectTheme } from '@/engine/theme/types'
import { sampleOf } from '@/engine/view/legend'
import { addDatasetLayer } from '@/engine/workspace/addLayer'
import { linkOf } from '@/engine/workspace/datasourceConnection'
import { Handles } from './Handles'
import type { HeldLayer, HeldObjects } from './HeldObjects'
import type { Readable } from './readableDatasets'
import {
  classOf,
  finenessOf,
  plainOf,
  ranges,
  restyled,
  roundEnds,
  styleOf,
  type ThemeItem,
} from './themeItem'

/** A theme that a caller works on. */
interface Draft {
  kind: 'unique' | 'range' | 'label'
  field: string
  /**
   * Stays empty for labels, which have a text style instead of classes.
   */
  items: ThemeItem[]
  scheme: ColorScheme
  mode: ClassMethod
  /**
   * The length of a class where the caller gave one, otherwise 0.
   */
  interval: number
  /** Ranges end at multiples of it. */
  precision: number
  /**
   * Only labels are shown with it; the other kinds carry the default along.
   */
  style: TextStyle
}

const classNames = { unique: 'ThemeUnique', range: 'ThemeRange', label: 'ThemeLabel' } as const

/** Themes and their classes, for callers who change them one by one and then show them. */
export function createThemeObjects(held: HeldObjects, readable: Readable) {
  const { session } = held
  const values = new ThemeData(session)
  const drafts = new Handles<Draft>('theme')
  const items = new Handles<ThemeItem>('theme item')
  session.events.on('mapReplaced', () => {
    drafts.letGo()
    items.letGo()
  })

  // What is given comes last and so wins over the defaults. The list of items is new at each call,
  // so no two drafts fill the same one.
  const draft = (given: Partial<Draft> & Pick<Draft, 'kind' | 'field'>): Draft => ({
    ...{ items: [], scheme: rampOf(0), mode: RangeMode.EQUALINTERVAL, interval: 0, precision: 1 },
    style: defaultStyle(0).text,
    ...given,
  })
  // Reads the theme of a layer into a new draft. Layers without a theme and kinds of theme other
  // than these three are refused.
  const ofLayer = async (layerId: string): Promise<Draft> => {
    const { layer } = held.placedLayer(layerId)
    const theme = layer.kind === 'vector' ? layer.theme : undefined
    if (layer.kind !== 'vector' || !theme) throw new DataError('NotFound', `"${layer.caption}" has no theme`)
    if (theme.kind === 'label')
      return draft({ kind: 'label', field: theme.label.field, style: theme.label.style })
    const plain = layer.style
    if (theme.kind === 'unique') {
      const { items: all, scheme } = theme.classes
      // Each class becomes a new object, so a caption or colour set in the draft leaves the
      // layer's own class alone.
      const classes = all.map((item) => ({ ...item, plain }))
      return draft({ kind: 'unique', field: theme.field, scheme, items: classes })
    }
    if (theme.kind === 'range') {
      const { items: all, scheme, mode, breaks } = theme.classes
      const ref = await values.dataset(layer.alias, layer.dataset)
      // A layer keeps only inner breaks, so the outer bounds come from the data. With breaks 10
      // and 20 and values from 3 to 42, the first class starts at 3 and the ends are 10, 20 and
      // 42.
      const ends = endsOf((await values.numbers(ref, theme.field)).filter(Number.isFinite))
      return draft({
        ...{ kind: 'range', field: theme.field, scheme, mode, precision: finenessOf(breaks) },
        items: ranges(all, plain, breaks, ends),
      })
    }
    throw new DataError(
      'WrongKind',
      `The theme of "${layer.caption}" has no classes that could be changed here`,
    )
  }
  /** As a layer of a kind of dataset shows it. */
  const themeOf = (
    { kind, field, items: all, scheme, mode, style }: Draft,
    type: DatasetKind,
  ): ObjectTheme => {
    // Has to come before the check for classes, as a label draft has none.
    if (kind === 'label') return { kind, label: { ...newLabel(field, {}), style } }
    if (!all.length) throw new DataError('Empty', 'The theme has no classes')
    const plain = all.map((each) => classOf(each, sampleOf(type)))
    if (kind === 'range') {
      // A break is where a class from the second on starts, or else where the one before it ends.
      // Ends of 10, 20 and 42 without starts give 10 and 20; a start of 12 in the second class
      // gives 12 and 20. The first start and the last end aren't kept.
      const breaks = all.slice(1).map(({ start }, place) => start ?? all[place]!.end ?? 0)
      // The first break is compared with undefined, which is false, so it passes.
      if (breaks.some((value, place) => value <= breaks[place - 1]!))
        throw new DataError('BadValue', 'Each class of a theme begins above the one before')
      return { kind, field, classes: { scheme, mode, breaks, items: plain } }
    }
    const classes = all.map(({ value = '' }, place) => ({ ...plain[place]!, value }))
    // Sorts the list made just above, so the places of the draft's items, which callers count by,
    // don't move.
    return { kind, field, classes: { scheme, items: classes.sort(byValue) } }
  }
  const copy = async (id: string): Promise<string> => {
    const theme = drafts.of(id)
    // The items are copied too; with the draft alone copied, a change to a class of the clone
    // would show in the original.
    return drafts.hold({ ...theme, items: theme.items.map((item) => ({ ...item })) })
  }
  const itemAt = async (id: string, place: number): Promise<string> => {
    const item = drafts.of(id).items[place]
    if (!item) throw new DataError('NotFound', `The theme has no class ${place}`)
    return items.hold(item, item)
  }
  const places = (id: string) => drafts.of(id).items.length
  const setStyle = async (id: string, style: string) => {
    const item = items.of(id)
    // Colour and look change together, as the look holds only what differs from the plain style in
    // that colour. A look that comes back undefined replaces the earlier one.
    Object.assign(item, restyled(item, held.looks.of(style)))
  }
  // A range without a name is called by its end, such as "20". An empty name counts as a name
  // here.
  const captionOf = ({ name, value, end }: ThemeItem) => name ?? String(value ?? end ?? '')
  const item = {
    createObj: async () => {
      const { fill } = defaultStyle(0)
      return items.hold({ visible: true, color: fill.color ?? '#000000', plain: plainOf(DatasetType.REGION) })
    },
    getCaption: async (id: string) => captionOf(items.of(id)),
    setCaption: async (id: string, caption: string) => {
      items.of(id).name = caption
    },
    isVisible: async (id: string) => items.of(id).visible,
    setVisible: async (id: string, visible: boolean) => {
      items.of(id).visible = visible
    },
    getStyle: async (id: string) => held.looks.hold(styleText(styleOf(items.of(id)))),
    setStyle,
    toString: async (id: string) => captionOf(items.of(id)),
  }
  const span = {
    getEnd: async (id: string) => items.of(id).end,
    setEnd: async (id: string, end: number) => {
      // Forgets the end from before rounding. Otherwise the next setPrecision would start from
      // that one and undo what the caller set.
      Object.assign(items.of(id), { end, exact: undefined })
    },
    setStart: async (id: string, start: number) => {
      items.of(id).start = start
    },
  }
  const source = async (dataset: string, field: string): Promise<{ ref: DatasetRef; name: string }> => {
    const ref = await readable(dataset)
    // Objects have one id, and older callers know another besides.
    const isId = field.toUpperCase() === 'OVUSERID'
    return { ref, name: await values.field(ref, isId ? 'OvID' : field) }
  }

  return {
    JSThemeRangeItem: { ...item, ...span },
    JSThemeLabelItem: { ...item, ...span },
    JSThemeUniqueItem: {
      ...item,
      getUnique: async (id: string) => items.of(id).value,
      setUnique: async (id: string, value: string | number) => {
        items.of(id).value = value
      },
    },
    JSThemeUnique: {
      createObjClone: copy,
      async makeDefault(dataset: string, expression: string, ramp: number) {
        const { ref, name } = await source(dataset, expression)
        // The classes come from the values found in the column, and the plain style from the type
        // of the dataset.
        const classes = valueClassesOf(await values.column(ref, name), rampOf(ramp))
        const plain = plainOf((await session.data.dataset(ref)).type)
        const all = classes.items.map((each) => ({ ...each, plain }))
        return drafts.hold(draft({ kind: 'unique', field: name, scheme: classes.scheme, items: all }))
      },
      getCount: async (id: string) => places(id),
      getItem: itemAt,
      /** −1 when the theme has the value already. */
      async add(id: string, itemId: string) {
        const theme = drafts.of(id)
        const added = items.of(itemId)
        // Values are compared as text, so 5 and "5" are the same class.
        if (theme.items.some(({ value }) => String(value) === String(added.value))) return -1
        // push gives the new length, so one less is the place of the added class.
        return theme.items.push(added) - 1
      },
      async remove(id: string, place: number) {
        const { items: all } = drafts.of(id)
        // The test comes first because splice would count a negative place from the end; this way
        // such a place removes nothing and gives false.
        return all[place] !== undefined && all.splice(place, 1).length > 0
      },
      getUniqueExpression: async (id: string) => drafts.of(id).field,
    },
    JSThemeRange: {
      createObjClone: copy,
      /** With lengths of one's own, `count` is the length of a class. */
      async makeDefault(dataset: string, expression: string, mode: ClassMethod, count: number, ramp: number) {
        const { ref, name } = await source(dataset, expression)
        // Values that aren't finite would spoil the bounds and the breaks.
        const numbers = (await values.numbers(ref, name)).filter(Number.isFinite)
        const [least, most] = endsOf(numbers)
        const isOwn = mode === RangeMode.CUSTOMINTERVAL
        // Written as a negation so that NaN is refused as well.
        if (isOwn && !(count > 0)) throw new DataError('BadValue', 'A class has a length')
        // Turns a length into a number of classes: values from 3 to 42 with a length of 10 need
        // 3.9, so 4 classes.
        const all = isOwn ? Math.ceil((most - least) / count) : count
        const classes = rangeClassesOf(numbers, mode, all, rampOf(ramp))
        const plain = plainOf((await session.data.dataset(ref)).type)
        return drafts.hold(
          draft({
            ...{ kind: 'range', field: name, scheme: classes.scheme, mode, interval: isOwn ? count : 0 },
            precision: finenessOf(classes.breaks),
            items: ranges(classes.items, plain, classes.breaks, [least, most]),
          }),
        )
      },
      getCount: async (id: string) => places(id),
      getItem: itemAt,
      getRangeExpression: async (id: string) => drafts.of(id).field,
      getRangeMode: async (id: string) => drafts.of(id).mode,
      getCustomInterval: async (id: string) => drafts.of(id).interval,
      getPrecision: async (id: string) => drafts.of(id).precision,
      setPrecision: async (id: string, precision: number) => {
        // NaN fails both comparisons and is refused too.
        if (!(precision > 0 && precision < Infinity))
          throw new DataError('BadValue', 'Ends are rounded to multiples of a number above 0')
        const theme = drafts.of(id)
        theme.precision = precision
        // Rounding starts from the exact ends each time, so going from 1 to 0.1 takes 1.24 from 1
        // to 1.2. Where a class would lose its room the exact ends stay, though the draft keeps
        // the precision asked for.
        roundEnds(theme.items, precision)
      },
    },
    JSThemeLabel: {
      createObj: async () => drafts.hold(draft({ kind: 'label', field: '' })),
      createObjClone: copy,
      getLabelExpression: async (id: string) => drafts.of(id).field,
      setLabelExpression: async (id: string, field: string) => {
        drafts.of(id).field = field
      },
      getStyle: async (id: string) => {
        // A label has only a text style; the defaults fill up the other parts of the record.
        const { marker, line, fill } = defaultStyle(0)
        return held.looks.hold(styleText({ marker, line, fill, text: drafts.of(id).style }))
      },
      setStyle: async (id: string, style: string) => {
        const theme = drafts.of(id)
        // Only the text part of the given style is kept. The label's present style is the base, so
        // what the record leaves out stays.
        theme.style = styledBy({ ...defaultStyle(0), text: theme.style }, held.looks.of(style)).text
      },
    },
    JSLayer: {
      async getTheme(layerId: string) {
        // Each call makes a draft of its own, so changes made through one id don't show under
        // another.
        const theme = await ofLayer(layerId)
        return { type: classNames[theme.kind], id: drafts.hold(theme) }
      },
    },
    JSMap: {
      /** On top of all but what the user has drawn. */
      async addThemeLayer(id: string, dataset: string, theme: string, _onTop = true): Promise<HeldLayer> {
        held.check(id, 'map')
        const { path, dataset: name } = await readable(dataset)
        const info = await session.data.dataset({ path, dataset: name })
        // Made before the layer is added, so a theme without classes or with breaks out of order
        // fails while the map is still unchanged.
        const shown = themeOf(drafts.of(theme), info.type)
        const link = linkOf({ alias: held.aliasOf(path), server: path })
        const layer = addDatasetLayer(session, link, info, 'top', (each) => themedLayer(each, shown))
        return held.tellLayer(layer.name)
      },
    },
  }
}

/**
 * Digits in a text count as numbers: "Class 2" comes before "Class 10".
 */
const collator = new Intl.Collator('en', { numeric: true })
/**
 * Two numbers go by size. As soon as one value is a text, both are compared as texts.
 */
const byValue = (one: { value: string | number }, other: { value: string | number }) =>
  typeof one.value === 'number' && typeof other.value === 'number'
    ? one.value - other.value
    : collator.compare(String(one.value), String(other.value))
