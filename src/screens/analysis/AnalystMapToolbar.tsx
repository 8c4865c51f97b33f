import { StyleSheet, View } from 'react-native'
import { Action, OMap } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import type { AnalystParams } from '@/store'
import { AnalystBar } from './components/AnalystBar'

const actions: Partial<Record<string | number, number>> = {
  select: Action.SELECT,
  draw: Action.CREATEPOLYGON,
}

/** Lies over the map while an analysis takes something from it. */
export function AnalystMapToolbar({ actionType = '', backAction }: AnalystParams) {
  const { RESET, CONFIRM } = words().Analyst_Labels
  const action = actions[actionType]
  return (
    <View style={styles.bar}>
      <AnalystBar
        leftTitle={RESET}
        leftAction={() => action && void OMap.setAction(action)}
        rightTitle={CONFIRM}
        rightAction={() => void backAction?.()}
      />
    </View>
  )
}

const styles = StyleSheet.create({ bar: { position: 'absolute', left: 0, right: 0, bottom: 0 } })
