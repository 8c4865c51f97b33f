import type { Ref } from 'react'
import { StyleSheet, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { MTBtn, PopView, type PopViewHandle } from '@/components'
import { words } from '@/language'
import type { ShareTarget } from './targets'

export interface ShareModalProps {
  ref?: Ref<PopViewHandle>
  targets: readonly ShareTarget[]
  choose: (target: ShareTarget) => void
  cancel: () => void
}

/** Where something can go. */
export function ShareModal({ ref, targets, choose, cancel }: ShareModalProps) {
  return (
    <PopView ref={ref}>
      <View style={styles.row}>
        {targets.map((target) => (
          <MTBtn
            key={target.image}
            title={target.title()}
            image={getThemeAssets().share[target.image]}
            onPress={() => choose(target)}
            style={styles.button}
          />
        ))}
        <MTBtn
          title={words().Prompt.CANCEL}
          image={getThemeAssets().publicAssets.icon_revert}
          onPress={cancel}
          style={styles.button}
        />
      </View>
    </PopView>
  )
}

const styles = StyleSheet.create({
  row: { paddingVertical: 16, flexDirection: 'row' },
  button: { flex: 1 },
})
