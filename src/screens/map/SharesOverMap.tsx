import { StyleSheet, View } from 'react-native'
import { SharesUnderWay } from '@/components/SharesUnderWay'
import { useDevice } from '@/components/useDevice'
import { zIndexLevel } from '@/styles'
import { screen } from '@/utils/screen'

/** What was shared from this map module, right under the button that began it. */
export function SharesOverMap({ module }: { module: string }) {
  const { orientation } = useDevice()
  return (
    <View style={[styles.place, { top: screen.getHeaderHeight(orientation) }]}>
      <SharesUnderWay module={module} />
    </View>
  )
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    start: 0,
    end: 0,
    maxWidth: 480,
    zIndex: zIndexLevel.FIVE,
    pointerEvents: 'box-none',
  },
})
