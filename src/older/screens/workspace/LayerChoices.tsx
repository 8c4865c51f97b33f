/*
 * Lists layers as pressable rows and lets groups unfold in place. LayerChoices draws a LayerChoice
 * for each layer, and an open group draws a LayerChoices of its members in turn, so groups can
 * nest to any depth. Each row keeps its own unfolded members, while the choice itself belongs to
 * the caller. The same keep, chosen and onPress are handed down to every level.
 */
import { useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import type { LayerEntry } from '@/bridge/EngineBridge'
import { ListSeparator } from '@/components'
import { layerIcon } from '@/components/layerIcon'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'
import { Toast } from '@/utils/toast'
import { isGroup, membersOf } from './mapLayers'

interface Props {
  /**
   * These are shown as they are; keep is applied only to members read from a group.
   */
  layers: readonly LayerEntry[]
  /** Which members of a group are offered. */
  keep?(layer: LayerEntry): boolean
  /** Several can be chosen: these are, by their ids. */
  chosen?: readonly string[]
  /**
   * Never called for a group, whose press folds or unfolds it.
   */
  onPress(layer: LayerEntry): void
}

/** Layers to choose from. A group shows its layers when it is pressed. */
export function LayerChoices({ layers, keep, chosen, onPress }: Props) {
  return (
    <View>
      {layers.map((layer) => (
        <LayerChoice key={layer.id} layer={layer} keep={keep} chosen={chosen} onPress={onPress} />
      ))}
    </View>
  )
}

/**
 * The rest is kept together as others, so that the nested list gets exactly what this one got.
 */
function LayerChoice({ layer, ...others }: Omit<Props, 'layers'> & { layer: LayerEntry }) {
  const { keep = () => true, chosen, onPress } = others
  // Undefined means folded, while an empty array is an open group with nothing to offer.
  const [members, setMembers] = useState<LayerEntry[]>()
  const isChosen = chosen?.includes(layer.id)
  const { icon_radio_selected, icon_radio_unselected } = getPublicAssets().common

  async function press() {
    if (!isGroup(layer)) return onPress(layer)
    // Folding forgets the members, so the next unfolding reads them again.
    if (members) return setMembers(undefined)
    const found = await membersOf(layer)
    // A missing answer leaves the group folded and tells the user; an empty one unfolds it.
    if (found) setMembers(found.filter(keep))
    else Toast.show(words().Workspace_Pages.NOT_READ)
  }
  return (
    <View>
      <Pressable
        role={chosen && !isGroup(layer) ? 'checkbox' : 'button'}
        aria-label={layer.caption}
        aria-checked={isChosen}
        aria-expanded={isGroup(layer) ? members !== undefined : undefined}
        onPress={() => void press()}
        style={({ pressed }) => [styles.row, pressed && styles.held]}
      >
        {chosen && !isGroup(layer) && (
          <Image source={isChosen ? icon_radio_selected : icon_radio_unselected} style={styles.icon} />
        )}
        <Image source={layerIcon(layer.type)} style={styles.icon} />
        <Text numberOfLines={1} style={[styles.name, { fontSize: size.fontSize.fontSizeLg }]}>
          {layer.caption}
        </Text>
      </Pressable>
      <ListSeparator />
      {members && (
        <View style={styles.members}>
          <LayerChoices layers={members} {...others} />
        </View>
      )}
    </View>
  )
}

/**
 * The indent adds up, since each open group sits inside its parent: 24 for a member, 48 for a
 * member of a group within a group.
 */
const styles = StyleSheet.create({
  row: { minHeight: 56, paddingHorizontal: 16, gap: 12, flexDirection: 'row', alignItems: 'center' },
  held: { backgroundColor: look.held },
  icon: { width: 28, height: 28 },
  name: { flex: 1, color: look.ink, textAlign: 'left' },
  members: { paddingStart: 24 },
})
