import type { RefObject } from 'react'
import { Image, type ImageSourcePropType, Pressable, ScrollView, StyleSheet, Text } from 'react-native'
import { PopView, type PopViewHandle } from '@/components'
import { look } from '@/components/look'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'

interface ChoicePanelProps<Item extends { title: string }> {
  panel: RefObject<PopViewHandle | null>
  title: string
  items: readonly Item[]
  icon?: ImageSourcePropType
  onChoose(item: Item): void
}

/** A list that rises from below; a tap on a row chooses it. */
export function ChoicePanel<Item extends { title: string }>(props: ChoicePanelProps<Item>) {
  const { panel, title, items, icon, onChoose } = props
  function choose(item: Item) {
    panel.current?.setVisible(false)
    onChoose(item)
  }
  return (
    <PopView ref={panel} contentStyle={{ height: scaleSize(500) }}>
      <ScrollView role="group" aria-label={title}>
        {items.map((item) => (
          <Pressable
            key={item.title}
            role="button"
            aria-label={item.title}
            onPress={() => choose(item)}
            style={({ pressed }) => [styles.row, pressed && styles.held]}
          >
            {icon && <Image source={icon} style={styles.icon} />}
            <Text style={[styles.text, { fontSize: size.fontSize.fontSizeMd }]}>{item.title}</Text>
          </Pressable>
        ))}
      </ScrollView>
    </PopView>
  )
}

const styles = StyleSheet.create({
  row: {
    minHeight: 52,
    paddingHorizontal: 16,
    gap: 12,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  held: { backgroundColor: look.held },
  icon: { width: 26, height: 26 },
  text: { flex: 1, color: look.ink, textAlign: 'left' },
})
