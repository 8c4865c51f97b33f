import { Height } from '@/constants/Height'
import type { ToolbarType } from '@/constants/ToolbarType'
import { hasLargeLetters, letters } from '@/platform/letters'
import type { BoxSize, BoxSizeOptions } from './FunctionModule'

interface Shape {
  across: boolean
  options: BoxSizeOptions
}

type Sizes = (shape: Shape) => BoxSize

/** A picture above a title of two lines, in layout units: small phones would cut it. */
const twoLines = 46 + letters(34)

/** "Measurement" with some air beside it. */
const oneWord = 112

/** Upright, the rows lie below each other. Across, the box is a strip at the side whose "height" is its width. */
const table =
  (most: number): Sizes =>
  ({ across, options }) => {
    const count = options.data?.length ?? 0
    if (across) {
      const row = options.row ?? 5
      const column = Math.min(most, Math.ceil(count / row))
      return { height: column * letters(Math.max(oneWord, Height.TABLE_ROW_HEIGHT_5)), column, row }
    }
    const column = options.column ?? (hasLargeLetters ? 3 : 4)
    const row = Math.min(most, Math.ceil(count / column))
    return { height: row * Math.max(twoLines, Height.TABLE_ROW_HEIGHT_4), column, row }
  }

const list: Sizes = ({ across }) => ({
  height: letters(across ? Height.LIST_HEIGHT_L : Height.LIST_HEIGHT_P),
})
const picker: Sizes = ({ across }) => ({
  height: letters(Height.TABLE_ROW_HEIGHT_1) * (across ? 8 : 4),
})
const animation: Sizes = () => ({ height: 8 * Height.TABLE_ROW_HEIGHT_2 })

const sizes: Partial<Record<ToolbarType, Sizes>> = {
  list,
  selectableList: list,
  symbol: () => ({ height: Height.LIST_HEIGHT_L }),
  colorTable: () => ({ height: Height.LIST_HEIGHT_L }),
  table: table(6),
  scrollTable: table(2),
  horizontalTable: () => ({ height: Height.TABLE_ROW_HEIGHT_4, column: 8 }),
  createPlotAnimation: animation,
  animationNode: animation,
  picker,
  multiPicker: picker,
  tabs: () => ({ height: 8 * Height.TABLE_ROW_HEIGHT_2, column: 4 }),
  colorPicker: ({ across }) => ({ height: Height.TABLE_ROW_HEIGHT_3 * (across ? 6 : 4) }),
}

/** The usual size of the toolbar's box for a kind of content. -1 stands for no columns or rows. */
export function DefaultToolbarSize(
  container: ToolbarType,
  orientation: string,
  options: BoxSizeOptions = {},
): Required<Omit<BoxSize, 'animationTime'>> {
  const usual = sizes[container]?.({ across: orientation.startsWith('LANDSCAPE'), options })
  return {
    height: 0,
    column: -1,
    row: -1,
    ...usual,
    ...(options.height !== undefined && { height: options.height }),
  }
}
