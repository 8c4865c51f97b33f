const datasetStart = 'PlotEdit_'
const sourceEnd = '_plotting'

/** Where the first plot symbol of a map goes: a datasource, and a dataset in it. */
export const plotNames = (mapName: string) => ({
  alias: `${mapName}${sourceEnd}`,
  dataset: `${datasetStart}${mapName}`,
})

export const isPlotDataset = (name: string) => name.startsWith(datasetStart)

/** Also of one that came with a map and got a number beside its namesake. */
export const isPlotSource = (alias: string) => new RegExp(`${sourceEnd}(_\\d+)?$`).test(alias)
