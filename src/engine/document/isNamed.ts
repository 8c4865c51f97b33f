import type { DataLayer } from './types'

/** Whether its user has named a layer. Otherwise it is called after its data, which may have got another name since. */
export const isNamed = ({ caption, name, dataset, alias }: DataLayer): boolean =>
  caption !== name && caption !== `${dataset}@${alias}`
