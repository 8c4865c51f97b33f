import type { DataLayer } from './types'

type Named = Pick<DataLayer, 'caption' | 'name' | 'dataset' | 'alias'>

/** Whether its user has named a layer. Otherwise it is called after its data, which may have got another name since. */
export const isNamed = ({ caption, name, dataset, alias }: Named): boolean =>
  caption !== name && caption !== `${dataset}@${alias}`
