/*
 * Chooses how a message that isn't plain text looks in its bubble. Pictures, other files, places
 * and cowork invitations are tried in turn, and what fits none of them gets a line saying that the
 * message is unknown. Taps go to the caller with the whole message, except on an invitation, whose
 * card acts by itself.
 */
import type { ReactNode } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { picture } from '@/assets/picture'
import { useFileAddress } from '@/components/useFileAddress'
import { type ChatContent, type FileContent, type HistoryEntry, MsgConstant } from '@/conversation'
import { words } from '@/language'
import { size } from '@/styles'
import { bubble } from './bubble'
import { CoworkInvitationCard } from './CoworkInvitationCard'
import { fileContent } from './fileContent'
import { sizeText } from './sizeText'

export interface MessageContentProps {
  message: HistoryEntry
  isOwn: boolean
  talkId: string
  onTouch: (message: HistoryEntry) => void
}

/** What a message brings besides text. */
export function MessageContent({ message, isOwn, talkId, onTouch }: MessageContentProps) {
  // The cast checks nothing: whoever uses this has to draw messages with a plain string on their
  // own.
  const content = message.originMsg.message as Exclude<ChatContent, string>
  const color = bubble(isOwn).ink
  const touch = () => onTouch(message)
  const file = fileContent(message.originMsg)
  // Has to come before the next line, since a picture is file content as well and would otherwise
  // be drawn as a box with a name and size.
  if (file?.type === MsgConstant.MSG_PICTURE) return <PictureBox file={file} onPress={touch} />
  if (file) return <FileBox file={file} color={color} onPress={touch} />
  // A place without its inner message falls through to the unknown text, as does an invitation
  // without a module below.
  if (content.type === MsgConstant.MSG_LOCATION && content.message)
    return (
      <Box icon="map-marker-radius white-on-red" name={content.message.message} onPress={touch}>
        <Text style={{ color, fontSize: size.fontSize.fontSizeMd }}>{content.message.message}</Text>
      </Box>
    )
  if (content.type === MsgConstant.MSG_INVITE_COWORK && content.module) {
    const { time } = message.originMsg
    // The time and talkId stand last, so they win over fields of the same name in the content. No
    // user is passed, so the card leaves out its line with sender and time.
    return <CoworkInvitationCard data={{ ...content, time, talkId }} />
  }
  // Versions to come may send more kinds.
  return (
    <Text style={{ color, fontSize: size.fontSize.fontSizeSm, textAlign: 'center' }}>
      {words().Application.MESSAGE_UNKNOWN}
    </Text>
  )
}

/**
 * Names the kind for the note under a file name. A MSG_FILE is told apart by its datasourceAlias:
 * with one it is called MARK, without one AIMODEL. Types not tested here count as a data set.
 */
function kindOf({ type, message }: FileContent): string {
  if (type === MsgConstant.MSG_MAP) return words().Friends.MAP
  if (type === MsgConstant.MSG_FILE) return words().Profile[message.datasourceAlias ? 'MARK' : 'AIMODEL']
  return type === MsgConstant.MSG_LAYER ? words().Map_Label.LAYER : words().Analyst_Labels.DATA_SET
}

function FileBox({ file, color, onPress }: { file: FileContent; color: string; onPress: () => void }) {
  const { fileName, fileSize } = file.message
  const note = `${kindOf(file)}  ${sizeText(fileSize)}`
  return (
    <Box icon="map-outline white-on-green" name={`${fileName}, ${note}`} onPress={onPress}>
      <Text style={[styles.fileName, { color, fontSize: size.fontSize.fontSizeLg }]}>{fileName}</Text>
      <Text style={{ color, fontSize: size.fontSize.fontSizeSm }}>{note}</Text>
    </Box>
  )
}

/**
 * The name is the label for screen readers and takes the place of the children there, so it has to
 * say all that they show; FileBox therefore puts the file name and note into it.
 */
interface BoxProps {
  icon: string
  name: string
  onPress: () => void
  children: ReactNode
}

const Box = ({ icon, name, onPress, children }: BoxProps) => (
  <Pressable
    role="button"
    aria-label={name}
    onPress={onPress}
    style={({ pressed }) => [styles.box, pressed && styles.held]}
  >
    <Image source={picture(icon)} style={styles.icon} />
    <View style={styles.words}>{children}</View>
  </Pressable>
)

/** The picture itself once it is on this device, else the small one that came with the message. */
function PictureBox({ file, onPress }: { file: FileContent; onPress: () => void }) {
  const { filePath, imgdata = '', fileName } = file.message
  // As long as there is no address, the small copy is drawn from its base64 data; the source
  // changes by itself when the address comes.
  const { address } = useFileAddress(filePath)
  return (
    <Pressable
      role="button"
      aria-label={`${words().Friends.PICTURE}: ${fileName}`}
      onPress={onPress}
      style={({ pressed }) => [styles.picture, pressed && styles.held]}
    >
      <img
        src={address ?? `data:image/png;base64,${imgdata}`}
        alt=""
        loading="lazy"
        decoding="async"
        draggable={false}
        style={{ width: '100%', height: '100%', objectFit: 'cover' }}
      />
    </Pressable>
  )
}

/**
 * The picture's box is square, and with cover the longer side is cut: one of 400 by 200 is scaled
 * to 380 by 190 and loses 95 at the left and right.
 */
const styles = StyleSheet.create({
  box: { minHeight: 52, gap: 10, flexDirection: 'row', alignItems: 'center' },
  held: { opacity: 0.7 },
  icon: { width: 40, height: 40 },
  words: { flexShrink: 1, gap: 2 },
  fileName: { fontWeight: '600', overflowWrap: 'anywhere' } as object,
  picture: { width: 190, height: 190, maxWidth: '100%', borderRadius: 6, overflow: 'hidden' },
})
