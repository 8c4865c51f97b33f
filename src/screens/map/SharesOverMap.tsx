import { StyleSheet, View } from 'react-native'
import { headerHeight } from '@/components/Container/headerHeight'
import { SharesUnderWay } from '@/components/SharesUnderWay'
import { isAcross, useDevice } from '@/components/useDevice'
import { zIndexLevel } from '@/styles'
import { functionsWidth } from './FunctionToolbar'
import { float } from './float'

const gap = 12

/** What was shared from this map module, under the header that it was begun in. The functions beside it stay in reach. */
export function SharesOverMap({ module }: { module: string }) {
  const device = useDevice()
  const top = headerHeight(device.orientation) + gap
  return (
    <View style={[styles.place, { top, end: isAcross(device) ? gap : functionsWidth + 2 * gap }]}>
      <SharesUnderWay module={module} style={float.card} />
    </View>
  )
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    start: gap,
    maxWidth: 420,
    gap,
    zIndex: zIndexLevel.FIVE,
    pointerEvents: 'box-none',
  },
})
