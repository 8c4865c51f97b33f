/** The list from which a layer's data is chosen. */
export const layerAdd = [{ title: '选择数据源', data: [{ title: '选择目录' }] }] as const
