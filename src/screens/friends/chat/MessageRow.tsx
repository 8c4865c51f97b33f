/*
 * Draws one entry of a conversation, with a date line above it where a new day begins. MessageRow
 * compares the entry with its neighbours and draws either a centred notice or a row of badge and
 * bubble; Said fills the bubble with text, or leaves other kinds to MessageContent. Nothing is
 * kept here: touching and sending again are handed up through the callbacks, and a changed state
 * or progress comes back as new props.
 */
import { memo } from 'react'
import { ActivityIndicator, Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { picture } from '@/assets/picture'
import { look } from '@/components/look'
import { getFriend, type HistoryEntry, isGroupId, MsgConstant } from '@/conversation'
import { words } from '@/language'
import { size } from '@/styles'
import { dateText } from '@/utils/dateText'
import { Badge } from '../Badge'
import { bubble } from './bubble'
import { MessageContent } from './MessageContent'

export interface MessageRowProps {
  message: HistoryEntry
  /**
   * The neighbours are undefined where there is none. They decide about the date line, the
   * sender's name, the badge and the gap above the row.
   */
  before?: HistoryEntry
  after?: HistoryEntry
  isOwn: boolean
  talkId: string
  /** Of an own message that the others don't have yet. */
  state?: 'sending' | 'failed'
  /** Percent of its file that has come or gone. */
  progress: number
  /**
   * Goes on to MessageContent alone; a text message is selectable instead and doesn't call it.
   */
  onTouch: (message: HistoryEntry) => void
  onSendAgain: (message: HistoryEntry) => void
}

/**
 * The calendar day in the device's time zone, so 23:59 and 00:01 differ. Without an entry it is
 * undefined, which equals no day: the row with nothing before it gets a date line too.
 */
const dayOf = (entry?: HistoryEntry) => entry && new Date(entry.originMsg.time).toDateString()
/**
 * A system notice in between ends a run of messages, whoever caused it. `one` itself isn't checked
 * for that, so call this for ordinary messages.
 */
const isSameSender = (one: HistoryEntry, other?: HistoryEntry) =>
  other !== undefined && !other.system && other.originMsg.user.id === one.originMsg.user.id

/** One message as it was said: by whom, when, and whether it has arrived. */
export const MessageRow = memo((props: MessageRowProps) => {
  // memo skips a row whose props are the same as before, compared shallowly. A change has to
  // arrive as a new message object or another prop; an entry altered in place would not be drawn
  // anew.
  const { message, before, isOwn } = props
  const { time } = message.originMsg
  // In a run by one sender the first row gets the wider gap and the last one the badge. The
  // badge's box stays in the other rows, empty, so that their bubbles line up.
  return (
    <>
      {dayOf(message) !== dayOf(before) && (
        <Text style={[styles.notice, { fontSize: size.fontSize.fontSizeSm }]}>{dateText(time, 'date')}</Text>
      )}
      {message.system ? (
        <Text style={[styles.notice, { fontSize: size.fontSize.fontSizeSm }]}>
          {getFriend().loadMsg(message).text}
        </Text>
      ) : (
        <View style={[styles.row, isOwn && styles.own, !isSameSender(message, before) && styles.first]}>
          <View style={styles.badge}>
            {!isSameSender(message, props.after) && <Badge name={message.originMsg.user.name} size={32} />}
          </View>
          <Said {...props} />
        </View>
      )}
    </>
  )
})

/**
 * The percentage shows from 1 on, but 100 is hidden while there is a state: a file that is fully
 * uploaded while its message is still 'sending' shows just the spinner, and the tick comes once
 * the state is gone.
 */
function Said(props: MessageRowProps) {
  const { message, before, isOwn, talkId, state, progress, onTouch, onSendAgain } = props
  const { user, time, message: said } = message.originMsg
  // Message text has a floor of 17 with a line height of 24. A large size of 16 gives 17 and 24,
  // one of 20 gives 20 and 28.
  const { fontSizeLg, fontSizeSm, fontSizeXs } = size.fontSize
  const colors = bubble(isOwn)
  return (
    <View role="article" aria-label={user.name} style={[styles.said, isOwn && styles.ownSaid]}>
      {isGroupId(talkId) && !isOwn && !isSameSender(message, before) && (
        <Text numberOfLines={1} style={[styles.name, { fontSize: fontSizeSm }]}>
          {user.name}
        </Text>
      )}
      <View style={[styles.bubble, { backgroundColor: colors.ground, borderColor: colors.edge }]}>
        {message.type === MsgConstant.MSG_TEXT ? (
          <Text
            selectable
            style={[
              styles.text,
              {
                color: colors.ink,
                fontSize: Math.max(17, fontSizeLg),
                lineHeight: Math.max(24, fontSizeLg * 1.4),
              },
            ]}
          >
            {String(said)}
          </Text>
        ) : (
          <MessageContent message={message} isOwn={isOwn} talkId={talkId} onTouch={onTouch} />
        )}
        <View style={[styles.end, isOwn && styles.own]}>
          <Text style={[styles.time, { color: colors.quiet, fontSize: fontSizeXs }]}>
            {dateText(time, 'time')}
          </Text>
          {state === 'sending' && (
            <ActivityIndicator size={14} color={colors.quiet} aria-label={words().Application.SENDING} />
          )}
          {progress > 0 && !(state && progress === 100) && (
            <Text style={{ color: colors.quiet, fontSize: fontSizeXs }}>
              {progress === 100 ? '✓' : `${progress}%`}
            </Text>
          )}
        </View>
      </View>
      {state === 'failed' && (
        <Pressable
          role="button"
          onPress={() => onSendAgain(message)}
          style={({ pressed }) => [styles.again, pressed && styles.held]}
        >
          <Image source={picture('alert-decagram-outline red')} style={styles.alarm} />
          <Text style={[styles.failed, { fontSize: fontSizeSm }]}>{words().Application.NOT_SENT}</Text>
        </Pressable>
      )}
    </View>
  )
}

/**
 * The casts to object let the web values 'block' and 'anywhere' past React Native's style types.
 * `own` serves both the row and the line with the time, and turns their order round.
 */
const styles = StyleSheet.create({
  notice: {
    display: 'block',
    paddingVertical: 8,
    paddingHorizontal: 20,
    color: look.quiet,
    textAlign: 'center',
  } as object,
  row: {
    gap: 8,
    paddingTop: 3,
    paddingHorizontal: 10,
    flexDirection: 'row',
    alignItems: 'flex-end',
  },
  own: { flexDirection: 'row-reverse' },
  first: { paddingTop: 12 },
  badge: { width: 32 },
  said: { flexShrink: 1, maxWidth: 560, marginRight: 40, alignItems: 'flex-start' },
  ownSaid: { marginRight: 0, marginLeft: 40, alignItems: 'flex-end' },
  name: { maxWidth: '100%', paddingHorizontal: 4, paddingBottom: 2, color: look.quiet },
  bubble: { maxWidth: '100%', paddingVertical: 8, paddingHorizontal: 12, borderRadius: 10, borderWidth: 1 },
  text: { overflowWrap: 'anywhere' } as object,
  end: { gap: 6, marginTop: 2, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  time: { fontVariant: ['tabular-nums'] },
  again: { minHeight: 44, gap: 6, paddingHorizontal: 4, flexDirection: 'row', alignItems: 'center' },
  held: { opacity: 0.6 },
  alarm: { width: 22, height: 22 },
  failed: { flexShrink: 1, color: look.alarm, fontWeight: '600' },
})
