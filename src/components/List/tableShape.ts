export interface TableShapeProps {
  column: number
  /** That a table which doesn't scroll may fill while the device lies across. */
  numberOfRows: number
  type: 'table' | 'scrollTable'
  /** More items than find a place scroll, whatever the type. */
  isAutoType: boolean
}

/** Whether a table scrolls, and how many cells stand in a row. */
export function tableShape(count: number, isAcross: boolean, props: TableShapeProps) {
  const { column, numberOfRows, isAutoType } = props
  const hasPlace = numberOfRows !== 0 && count <= column * numberOfRows
  const scrolls = props.type === 'scrollTable' || (isAutoType && !hasPlace)
  return { scrolls, perRow: isAcross && !scrolls ? Math.max(1, Math.ceil(count / numberOfRows)) : column }
}
