/*
 * Draws one row for each share in the store's list, with its progress and a button that stops it.
 * The rows hold no state of their own: progress comes from the store, and a press hands the share
 * itself to `stopSharing`. With an empty list nothing is drawn.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { words } from '@/language'
import { type Share, stopSharing, useStore } from '@/store'
import { color, size } from '@/styles'
import { isolated } from '@/utils/isolated'
import { TextBtn } from './Button/TextBtn'
import { look } from './look'

interface SharesUnderWayProps {
  module?: string
  /** Of each row. */
  style?: StyleProp<ViewStyle>
}

/** What is on its way to the cloud, and a way to stop it. With a map module, only what was begun there. */
export function SharesUnderWay({ module, style }: SharesUnderWayProps) {
  // The selector returns the stored list itself, and the filter runs outside it. Filtering inside
  // would make a new array on each call, which a comparison by identity takes for a change.
  const shares = useStore(({ online }) => online.share)
  return shares
    .filter((share) => module === undefined || share.module === module)
    .map((share) => <ShareUnderWay key={share.module + share.name} {...{ share, style }} />)
}

/**
 * Takes the whole share, not just its name, because `stopSharing` needs it.
 */
function ShareUnderWay({ share, style }: Pick<SharesUnderWayProps, 'style'> & { share: Share }) {
  // `progress` is a fraction, and a missing one counts as 0. For example, 0.256 becomes 26, while
  // 0.996 already rounds to 100, which takes the cancel button away.
  const percent = Math.round((share.progress ?? 0) * 100)
  const text = `${words().Prompt.SHARING} ${isolated(share.name)}`
  return (
    <View style={[styles.row, style]}>
      <View
        role="progressbar"
        aria-label={text}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
        style={styles.words}
      >
        <Text numberOfLines={2} style={[styles.text, { fontSize: size.fontSize.fontSizeMd }]}>
          {text}
        </Text>
        <View style={styles.way}>
          <View style={[styles.done, { width: `${percent}%` }]} />
        </View>
      </View>
      {percent < 100 && <TextBtn btnText={words().Prompt.CANCEL} btnClick={() => stopSharing(share)} />}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {
    minHeight: 56,
    paddingVertical: 8,
    gap: 12,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderTopWidth: 1,
    borderTopColor: look.line,
    backgroundColor: look.surface,
  },
  words: { flex: 1, minWidth: 0, gap: 6 },
  text: { color: look.ink, textAlign: 'left' },
  way: { height: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: look.line },
  done: { height: '100%', backgroundColor: color.accent },
})
