/*
 * Covers its parent with an icon and the last part of the file's path; the alert role lets screen
 * readers announce it.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { picture } from '@/assets/picture'
import { lastName } from '@/platform/files/path'
import { letters } from '@/platform/letters'

/** Names the file that can't be shown. */
export const MediaFault = ({ uri }: { uri: string }) => (
  <View role="alert" style={styles.view}>
    <Image source={picture('information-outline white')} style={styles.icon} />
    <Text style={styles.name}>{lastName(uri)}</Text>
  </View>
)

/**
 * The name is white, so the layer needs a dark ground behind it: it brings none itself.
 */
const styles = StyleSheet.create({
  view: {
    position: 'absolute',
    inset: 0,
    padding: 24,
    gap: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  icon: { width: 48, height: 48 },
  name: { fontSize: letters(16), color: '#FFFFFF', textAlign: 'center' },
})
