/*
 * Shows two buttons side by side in a popup: one starts the local export, the other cancels. The
 * caller opens the popup through the ref. Pressing a button only runs the callback passed in for
 * it, so hiding the popup is left to those callbacks.
 */
import type { Ref } from 'react'
import { StyleSheet, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { MTBtn, PopView, type PopViewHandle } from '@/components'
import { words } from '@/components/words'

export interface ShareModalProps {
  ref?: Ref<PopViewHandle>
  actionOfLocal: () => void
  cancel: () => void
}

/** Where an export can go. */
export function ShareModal({ ref, actionOfLocal, cancel }: ShareModalProps) {
  return (
    <PopView ref={ref}>
      <View style={styles.row}>
        <MTBtn
          title={words().Profile.LOCAL}
          image={getThemeAssets().share.local}
          onPress={actionOfLocal}
          style={styles.button}
        />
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
