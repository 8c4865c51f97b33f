/*
 * Draws a sheet with a button for each place something can be sent to, and a cancel button beside
 * them. The handlers come in as props named after the actions; whatever is left once the named
 * props are taken out is treated as those handlers. Showing and hiding belong to the PopView
 * inside, which the caller reaches through the ref, so a press here runs its handler and leaves
 * the sheet's visibility to the caller.
 */
import type { Ref } from 'react'
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { getThemeAssets } from '@/assets'
import { MTBtn, PopView, type PopViewHandle } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'

/**
 * The order of the entries is the order of the buttons on the screen. Titles are functions so that
 * the language is read at each rendering; a plain string would keep the one that was set when the
 * module loaded.
 */
const buttons = {
  actionOfLocal: { title: () => words().Profile.LOCAL, image: 'local' },
  actionOfOnline: { title: () => 'Online', image: 'online' },
  actionOfZandor: { title: () => 'Zandor', image: 'zandor' },
  actionOfWechat: { title: () => words().Prompt.WECHAT, image: 'wechat' },
  actionOfFriend: { title: () => words().Navigator_Label.FRIENDS, image: 'friend' },
} as const

export type ShareAction = keyof typeof buttons

/** Only what has an action is offered. */
export interface ShareModalProps extends Partial<Record<ShareAction, () => void>> {
  ref?: Ref<PopViewHandle>
  /** What the file is good for. */
  hint?: string
  showCancel?: boolean
  cancel?: () => void
  style?: StyleProp<ViewStyle>
}

/** Where something can go. */
export function ShareModal({ ref, hint, showCancel = true, cancel, style, ...actions }: ShareModalProps) {
  // With handlers for actionOfWechat and actionOfLocal, in whatever order they were passed, this
  // gives local first and then wechat.
  const names = (Object.keys(buttons) as ShareAction[]).filter((name) => actions[name])
  return (
    <PopView ref={ref}>
      {Boolean(hint) && <Text style={[styles.hint, { fontSize: size.fontSize.fontSizeMd }]}>{hint}</Text>}
      <View style={[styles.row, style]}>
        {names.map((name) => (
          <MTBtn
            key={name}
            title={buttons[name].title()}
            image={getThemeAssets().share[buttons[name].image]}
            onPress={actions[name]}
            style={styles.button}
          />
        ))}
        {showCancel && (
          <MTBtn
            title={words().Prompt.CANCEL}
            image={getThemeAssets().publicAssets.icon_revert}
            onPress={cancel}
            style={styles.button}
          />
        )}
      </View>
    </PopView>
  )
}

const styles = StyleSheet.create({
  hint: { paddingTop: 16, paddingHorizontal: 16, color: look.quiet, textAlign: 'center' },
  row: { paddingVertical: 16, flexDirection: 'row' },
  button: { flex: 1 },
})
