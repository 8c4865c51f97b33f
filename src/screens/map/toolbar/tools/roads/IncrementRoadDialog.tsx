import { type Ref, useImperativeHandle } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { MTBtn } from '@/components'
import { look } from '@/components/look'
import { useBackKey } from '@/components/useBackKey'
import { useVisible } from '@/components/useVisible'
import { words } from '@/components/words'
import { zIndexLevel } from '@/styles'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

export interface IncrementRoadDialogHandle {
  /** Without a value it changes. */
  setVisible(visible?: boolean): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    IncrementRoadDialog?: IncrementRoadDialogHandle | null
  }
}

/** Asks where the roads are that are to be collected. A tap beside the choices is none. */
export function IncrementRoadDialog({ ref }: { ref?: Ref<IncrementRoadDialogHandle> }) {
  const { visible, setVisible } = useVisible()
  useImperativeHandle(ref, () => ({ setVisible }), [setVisible])
  useBackKey(visible, () => setVisible(false))
  if (!visible) return null

  const { CANCEL } = words().Prompt
  const { COLLECTION, MAP_OUTDOOR_NETWORK } = words().Map_Main_Menu
  const { increment_outdoor } = getPublicAssets().navigation
  function collectOutdoors() {
    setVisible(false)
    ToolbarDispatcher.getParams().showFullMap?.(true)
    void import('./roadAction').then(({ roadAction }) => roadAction.begin())
  }
  return (
    <View style={styles.screen}>
      <Pressable role="button" aria-label={CANCEL} onPress={() => setVisible(false)} style={styles.dim} />
      <View role="dialog" aria-modal aria-label={COLLECTION} style={styles.box}>
        <MTBtn
          title={MAP_OUTDOOR_NETWORK}
          image={increment_outdoor}
          onPress={collectOutdoors}
          style={styles.choice}
          imageStyle={styles.picture}
        />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {
    position: 'absolute',
    inset: 0,
    zIndex: zIndexLevel.FOUR,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dim: { position: 'absolute', inset: 0, backgroundColor: 'rgba(0, 0, 0, 0.3)' },
  box: {
    flexDirection: 'row',
    gap: 12,
    padding: 16,
    borderRadius: 14,
    backgroundColor: look.surface,
    boxShadow: '0 8px 32px rgba(0, 0, 0, 0.24)',
  },
  choice: { width: 128, minHeight: 128 },
  picture: { width: 72, height: 72 },
})
