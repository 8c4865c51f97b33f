import type { Ref } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { MTBtn, PopView, type PopViewHandle } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'
import type { ShareTarget } from './targets'

export interface ShareModalProps {
  ref?: Ref<PopViewHandle>
  targets: readonly ShareTarget[]
  /** What the file is good for. */
  hint?: string
  choose: (target: ShareTarget) => void
  cancel: () => void
}

/** Where something can go. */
export function ShareModal({ ref, targets, hint, choose, cancel }: ShareModalProps) {
  return (
    <PopView ref={ref}>
      {Boolean(hint) && <Text style={[styles.hint, { fontSize: size.fontSize.fontSizeMd }]}>{hint}</Text>}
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
  hint: { paddingTop: 16, paddingHorizontal: 16, color: look.quiet, textAlign: 'center' },
  row: { paddingVertical: 16, flexDirection: 'row' },
  button: { flex: 1 },
})
