import { datasources } from './datasources'
import { layers } from './layers'
import { listeners } from './listeners'
import { networks } from './networks'
import { places } from './places'
import { plotting } from './plotting'
import { roadCollecting } from './roadCollecting'
import { routes } from './routes'
import { settings } from './settings'
import { tagging } from './tagging'
import { turning } from './turning'
import { view } from './view'
import { workspace } from './workspace'

/** The 2D map: its workspace, files, layers, looks and tools. */
export const OMap = {
  ...workspace,
  ...layers,
  ...listeners,
  ...turning,
  ...view,
  ...routes,
  ...places,
  ...networks,
  ...roadCollecting,
  ...tagging,
  ...datasources,
  ...settings,
  ...plotting,
}
