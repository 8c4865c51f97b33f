/*
 * Offers a map, a place or a picture to send, as a row of buttons. Each entry runs its own chooser
 * and hands the outcome to one of the callbacks; sending is left to whoever passed them in.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { picture } from '@/assets/picture'
import { type AlbumItem, getAlbum } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'
import { chooseMap } from './chooseMap'
import { findPlace, type Place } from './findPlace'

export interface ChatActionsPanelProps {
  close: () => void
  /** Told an archive that was made for this alone, and the name of the map in it. */
  onMap: (archive: string, name: string) => void
  onPlace: (place: Place) => void
  onPicture: (photo: AlbumItem) => void
}

/** What can be sent besides text. */
export function ChatActionsPanel({ close, onMap, onPlace, onPicture }: ChatActionsPanelProps) {
  const { MAP, LOCATION, PICTURE } = words().Friends
  const entries = [
    { title: MAP, icon: 'map-outline white-on-green', action: () => chooseMap(onMap) },
    {
      title: LOCATION,
      icon: 'map-marker-radius white-on-red',
      // Without a place, nothing is sent and nothing is said.
      action: async () => {
        const place = await findPlace()
        if (place) onPlace(place)
      },
    },
    {
      title: PICTURE,
      icon: 'image-outline white-on-blue',
      action: () =>
        getAlbum({
          maxSize: 1,
          showDialog: false,
          assetType: 'Photos',
          groupTypes: 'All',
          // Takes the first picture of the list. An empty list gives undefined here, and then
          // onPicture isn't called.
          callback: ([photo]) => photo && onPicture(photo),
        }),
    },
  ]
  return (
    <View style={styles.row}>
      {entries.map(({ title, icon, action }) => (
        <Pressable
          key={title}
          role="button"
          onPress={() => {
            // Closes first, so the panel is gone while the chooser is open. The action goes on
            // nevertheless, since it holds the callbacks themselves and needs no state of this
            // component.
            close()
            void action()
          }}
          style={({ pressed }) => [styles.entry, pressed && styles.held]}
        >
          <Image source={picture(icon)} style={styles.icon} />
          <Text style={[styles.title, { fontSize: size.fontSize.fontSizeSm }]}>{title}</Text>
        </Pressable>
      ))}
    </View>
  )
}

/**
 * An entry takes a quarter of the row. At the full width of 560 that is 140 each, so the three
 * fill 420 and the last quarter stays free.
 */
const styles = StyleSheet.create({
  row: { maxWidth: 560, paddingBottom: 14, flexDirection: 'row' },
  entry: { width: '25%', minHeight: 84, gap: 6, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.6 },
  icon: { width: 52, height: 52 },
  title: { color: look.ink, textAlign: 'center' },
})
