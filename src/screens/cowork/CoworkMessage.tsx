/*
 * Lists the changes reported by other members and applies an action to the chosen ones. Rows
 * toggle message ids in `chosen`, and the toolbar passes one of the session's methods to `run`,
 * which works through those ids. The messages themselves belong to the session and arrive through
 * `useCowork`; the page holds nothing but the choice.
 */
import { useState } from 'react'
import { Image, StyleSheet, Text, type TextStyle, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { Container, EmptyView, RowList, TextBtn } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { CoworkSession, type CoworkMessage as Message } from '@/conversation'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { useStore } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { stamp } from '../friends/stamp'
import { layerTitle } from '../map/layerTitle'
import { describeNews } from './describeNews'
import { useCowork } from './useCowork'

/**
 * Used for both the list's `rowHeight` and the row's style; the two have to agree, or rows
 * wouldn't fit the places the list reckons with.
 */
const rowHeight = letters(76)

/**
 * What a toolbar button does with one message. The session's methods are passed as bare functions,
 * so they run without the session as `this`.
 */
type Work = (messageID: number, warn: boolean) => Promise<unknown>

/** What the others have drawn, to be taken over or left. */
export function CoworkMessage() {
  const messages = useCowork((session) => session.messages)
  // Holds ids instead of positions, so the choice stays with its messages when new ones arrive and
  // the rows move.
  const [chosen, setChosen] = useState<ReadonlySet<number>>(new Set())
  const { Friends, Profile } = words()

  // Each branch builds a new set, because React skips the render when a state keeps its identity.
  const toggle = (id: number) =>
    setChosen((last) =>
      last.has(id) ? new Set([...last].filter((each) => each !== id)) : new Set(last).add(id),
    )
  // Also works as its own opposite: with 3 of 5 chosen it takes all 5, with 5 of 5 it clears the
  // choice.
  const chooseAll = () =>
    setChosen(new Set(chosen.size < messages.length ? messages.map(({ messageID }) => messageID) : []))

  /** One after the other, as they came: an object is there before its next shape. */
  async function run(work: Work) {
    // Leaves before the loading sign appears, so an empty choice shows just the hint.
    if (chosen.size === 0) return Toast.show(Friends.SELECT_MESSAGE_TO_UPDATE)
    GLOBAL.Loading?.setLoading(true, Friends.UPDATING)
    try {
      // The comparison by number matters, as a plain sort would put 10 before 9. Each step waits
      // for the one before, and a rejection leaves the later ids untried. The second argument is
      // true only for a single chosen message, so a batch doesn't ask for a warning at each of its
      // steps.
      for (const id of [...chosen].sort((a, b) => a - b)) await work(id, chosen.size === 1)
    } finally {
      // Runs after a failure too; otherwise the loading sign would stay on the screen.
      GLOBAL.Loading?.setLoading(false)
    }
  }
  // Builds a toolbar button. Its own text style applies only while something is chosen, so the
  // alarm colour of the ignore button doesn't show before that.
  const action = (title: string, work: Work, textStyle?: TextStyle) => (
    <TextBtn
      btnText={title}
      btnClick={() => void run(work)}
      isReady={chosen.size > 0}
      containerStyle={styles.action}
      textStyle={chosen.size > 0 && textStyle}
    />
  )
  return (
    <Container
      style={styles.page}
      headerProps={{
        title: Friends.NEW_MESSAGE,
        headerRight: <TextBtn btnText={Profile.SELECT_ALL} btnClick={chooseAll} />,
      }}
    >
      {messages.length === 0 ? (
        <EmptyView />
      ) : (
        <RowList
          aria-label={Friends.NEW_MESSAGE}
          data={messages.toReversed()}
          rowHeight={rowHeight}
          renderRow={(message) => (
            <MessageRow
              key={message.messageID}
              message={message}
              isChosen={chosen.has(message.messageID)}
              onPress={() => toggle(message.messageID)}
            />
          )}
        />
      )}
      <View role="toolbar" style={styles.bar}>
        {action(Friends.COWORK_UPDATE, CoworkSession.update)}
        {action(Friends.COWORK_ADD, CoworkSession.add)}
        {action(Friends.COWORK_IGNORE, CoworkSession.ignore, styles.ignore)}
      </View>
    </Container>
  )
}

/**
 * The row keeps no state: whether it is chosen comes from the page, and a press goes back there.
 */
interface MessageRowProps {
  message: Message
  isChosen: boolean
  onPress: () => void
}

/**
 * Draws one message as a checkbox. The label for screen readers joins name, action and layer,
 * which on the screen are separate texts. A message with `consume` set gets another background but
 * can still be chosen.
 */
function MessageRow({ message: { user, time, message, consume }, isChosen, onPress }: MessageRowProps) {
  const { icon_check, icon_uncheck } = getPublicAssets().common
  const { fontSizeLg, fontSizeMd } = size.fontSize
  const what = describeNews(message, words())
  const { layerName: name } = message
  // Layers are matched by their full name; without a match this is undefined, and spreading it
  // below adds nothing.
  const layer = useStore(({ layers }) => layers.layers.find((each) => each.name === name))
  // This map may have no such layer yet.
  const [datasetName, datasourceAlias] = name.split(/@(?=[^@]*$)/)
  // Order decides here: the parts cut from the name come first, a layer of this map overrides
  // them, and the message's own name and caption come last. The cut is at the last "@", so "a@b@c"
  // gives "a@b" and "c". An empty caption falls back to the name.
  const where = layerTitle({ datasetName, datasourceAlias, ...layer, name, caption: message.caption || name })
  return (
    <ListRow
      role="checkbox"
      aria-checked={isChosen}
      aria-label={`${user.name}: ${what}, ${where}`}
      onPress={onPress}
      style={[styles.row, consume && styles.done]}
    >
      <Image source={isChosen ? icon_check : icon_uncheck} style={styles.check} />
      <View style={styles.news}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[styles.ink, { fontSize: fontSizeLg }]}>
            {user.name}
          </Text>
          <Text style={[styles.quiet, { fontSize: fontSizeMd }]}>{stamp(time)}</Text>
        </View>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[styles.ink, { fontSize: fontSizeMd }]}>
            {what}
          </Text>
          <Text numberOfLines={1} style={[styles.quiet, styles.layer, { fontSize: fontSizeMd }]}>
            {where}
          </Text>
        </View>
      </View>
    </ListRow>
  )
}

const styles = StyleSheet.create({
  page: { backgroundColor: look.surface },
  bar: {
    flexDirection: 'row',
    justifyContent: 'space-around',
    backgroundColor: look.surface,
    borderTopWidth: 1,
    borderTopColor: look.line,
  },
  action: { flex: 1, minHeight: 56 },
  ignore: { color: look.alarm },
  row: { height: rowHeight },
  done: { backgroundColor: look.held },
  check: { width: 28, height: 28 },
  news: { flex: 1, gap: 4 },
  line: { gap: 8, flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  ink: { flexShrink: 1, color: look.ink, textAlign: 'left' },
  quiet: { color: look.quiet },
  layer: { maxWidth: '40%' },
})
