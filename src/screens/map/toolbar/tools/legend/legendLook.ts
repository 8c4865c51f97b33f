import { initialLegend, type Legend, setMapLegend, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'

/** How the legend of the present map module looks. Modules that never had one start with the usual look. */
export const legendLook = (): Legend => store.getState().setting.mapLegend[GLOBAL.Type ?? ''] ?? initialLegend

export function changeLegend(changes: Partial<Legend>): void {
  const { mapLegend } = store.getState().setting
  void store.dispatch(setMapLegend({ ...mapLegend, [GLOBAL.Type ?? '']: { ...legendLook(), ...changes } }))
}
