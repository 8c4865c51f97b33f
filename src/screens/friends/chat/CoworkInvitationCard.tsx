/*
 * Shows an invitation to a cowork and carries out joining it. A tap first settles what to do about
 * a cowork that is already running: return to it, ask to change, or leave things as they are.
 * Joining then needs a known map module, an own copy of the map and a successful joinCowork, in
 * this order, before the map opens.
 */
import { Image, Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { look } from '@/components/look'
import { CoworkSession, getFriend, isCoworkOpen, type Person } from '@/conversation'
import { words } from '@/language'
import { lastName } from '@/platform/files/path'
import { store, useStore } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { canOpenMap, launchers, openCoworkMap } from '../openCoworkMap'
import { stamp } from '../stamp'
import { askToChangeCowork } from './endCowork'
import { ownCopy } from './ownCopy'

export interface ShownInvitation {
  module: string
  mapName: string
  coworkId: string
  /** Milliseconds since 1970. */
  time: number
  /**
   * The talk in which the cowork takes place; both the check whether it is open and joining need
   * it beside the coworkId.
   */
  talkId: string
  /** The account that the invitation belongs to, and who has invited; a conversation shows that by itself. */
  userId?: string
  user?: Person
}

/**
 * Generic, so that onLongPress gives the caller back its own, possibly richer, kind of data.
 */
export interface CoworkInvitationCardProps<Data extends ShownInvitation> {
  data: Data
  style?: StyleProp<ViewStyle>
  onLongPress?: (data: Data) => void
}

/** An invitation to work on a map together. A tap joins, on one's own copy of the map. */
export function CoworkInvitationCard<Data extends ShownInvitation>(props: CoworkInvitationCardProps<Data>) {
  const { data, onLongPress } = props
  const modules = useStore(({ mapModules }) => mapModules.modules)
  const language = useStore(({ setting }) => setting.language)
  // A module that isn't among the launchers leaves this undefined. The card then lacks the line
  // with image and title, and joining ends with a notice.
  const launcher = launchers(modules, language).find(({ key }) => key === data.module)
  const { Friends } = words()
  const text = { fontSize: size.fontSize.fontSizeMd }
  return (
    <Pressable
      role="button"
      aria-label={`${Friends.COWORK_INVITATION}: ${data.mapName}`}
      onPress={() => void enter(data)}
      onLongPress={onLongPress && (() => onLongPress(data))}
      style={({ pressed }) => [styles.card, props.style, pressed && styles.held]}
    >
      <View style={styles.main}>
        <Text style={[styles.quiet, text]}>{Friends.COWORK_INVITATION}</Text>
        {launcher && (
          <View style={styles.line}>
            <Image source={launcher.moduleImage} style={styles.image} />
            <Text style={[styles.ink, text]}>{launcher.title}</Text>
          </View>
        )}
      </View>
      <Text style={[styles.map, text]}>{`${Friends.MAP}:  ${data.mapName}`}</Text>
      {data.user && (
        <View style={styles.line}>
          <Text numberOfLines={1} style={[styles.sender, text]}>
            {data.userId === data.user.id ? Friends.SELF : data.user.name}
          </Text>
          <Text style={[styles.quiet, text]}>{stamp(data.time)}</Text>
        </View>
      )}
    </Pressable>
  )
}

/** One takes part in one cowork at a time, and doesn't leave it for one that is over or whose map isn't here. */
async function enter(invitation: ShownInvitation): Promise<void> {
  const { coworkId, talkId } = invitation
  if (!GLOBAL.coworkMode) return join(invitation)
  // The invitation to the cowork one is already in leads back to its map and joins nothing again.
  if (CoworkSession.coworkId === coworkId) return NavigationService.navigate('CoworkMapStack')
  // Both checks come before the question, so nobody is asked to give up a running cowork for
  // nothing. Since join refuses while coworkMode is set, the old cowork has to be over when the
  // callback runs.
  if ((await ownCopy(invitation)) && (await isCoworkOpen(coworkId, talkId)))
    await askToChangeCowork(() => join(invitation))
}

async function join(invitation: ShownInvitation): Promise<void> {
  if (GLOBAL.coworkMode || !canOpenMap()) return
  const { module, coworkId, talkId } = invitation
  const { mapModules, setting } = store.getState()
  const modules = launchers(mapModules.modules, setting.language)
  // The launchers are made from the store at the time of the tap. The index and the entry passed
  // on below must come from this same array.
  const index = modules.findIndex(({ key }) => key === module)
  if (index < 0) return Toast.show(words().Friends.COWORK_JOIN_FAIL)
  const path = await ownCopy(invitation)
  // The copy comes first, so nobody joins without a map. The mode is looked at again because
  // another cowork may have begun during the waiting, for instance by a second tap.
  if (!path || !(await getFriend().joinCowork(coworkId, talkId)) || GLOBAL.coworkMode) return
  // The name goes without its ending, in capitals or not: Town.xml and Town.XML both become Town.
  await openCoworkMap(modules[index]!, index, { name: lastName(path).replace(/\.xml$/i, ''), path })
}

/**
 * Map names may be long and without spaces; overflowWrap breaks them anywhere, so they stay within
 * the card's 260.
 */
const styles = StyleSheet.create({
  card: { width: 260, maxWidth: '100%', padding: 10, gap: 8, borderRadius: 8, backgroundColor: look.surface },
  main: { gap: 8, paddingBottom: 8, borderBottomWidth: 1, borderBottomColor: look.line },
  held: { opacity: 0.6 },
  line: { gap: 10, flexDirection: 'row', alignItems: 'center' },
  image: { width: 36, height: 36 },
  quiet: { color: look.quiet, textAlign: 'left' },
  ink: { flexShrink: 1, color: look.ink, textAlign: 'left' },
  map: { color: look.ink, textAlign: 'left', overflowWrap: 'anywhere' } as object,
  sender: { flex: 1, color: look.quiet, textAlign: 'left' },
})
