/*
 * Shows one of two bars at the lower edge of the map: a network analysis can be cancelled or run,
 * anything else can have its region action started again or be confirmed. Cancelling and
 * confirming both end in `backAction`.
 */
import { StyleSheet, View } from 'react-native'
import { Action, OMap } from '@/bridge/EngineBridge'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { type AnalystParams, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { AnalystBar } from './components/AnalystBar'
import { findWay } from './findWay'
import { isNetworkAnalysis } from './networkModes'

/**
 * For an `actionType` that isn't listed here the reset button does nothing.
 */
const actions: Partial<Record<string | number, number>> = {
  select: Action.SELECT,
  draw: Action.CREATEPOLYGON,
}

/** Lies over the map while an analysis takes something from it. */
export function AnalystMapToolbar({ type = '', actionType = '', backAction }: AnalystParams) {
  const { ANALYST, CANCEL, RESET, CONFIRM } = words().Analyst_Labels
  const action = actions[actionType]
  const end = () => void backAction?.()

  // The store is read after the wait, since `findWay` may have changed it. While `params` are
  // still there the touch mode stays, and further places can be set.
  async function analyse() {
    await findWay(type)
    // Whoever has found a way needs no more places.
    if (!store.getState().analyst.params) GLOBAL.TouchType = TouchType.NORMAL
  }
  return (
    <View style={styles.bar}>
      {isNetworkAnalysis(type) ? (
        <AnalystBar
          leftTitle={CANCEL}
          leftAction={end}
          rightTitle={ANALYST}
          rightAction={() => void analyse()}
        />
      ) : (
        <AnalystBar
          leftTitle={RESET}
          leftAction={() => action && void OMap.setAction(action, 'region')}
          rightTitle={CONFIRM}
          rightAction={end}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({ bar: { position: 'absolute', left: 0, right: 0, bottom: 0 } })
