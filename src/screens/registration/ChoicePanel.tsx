/*
 * Draws a titled set of items as rows in a panel of fixed height, with an empty view when there
 * are none. Opening is up to the owner of the `panel` ref; a tap closes it here.
 */
import type { RefObject } from 'react'
import { type ImageSourcePropType, ScrollView } from 'react-native'
import { EmptyView, PopView, type PopViewHandle } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { scaleSize } from '@/utils/screen'

interface ChoicePanelProps<Item extends { title: string }> {
  panel: RefObject<PopViewHandle | null>
  title: string
  /**
   * Items are keyed by their title, so titles must differ within a list. `titleOf` changes only
   * the text shown, not the key.
   */
  items: readonly Item[]
  /** What users call it; its title when absent. */
  titleOf?(item: Item): string
  icon?: ImageSourcePropType
  onChoose(item: Item): void
}

/** A list that rises from below; a tap on a row chooses it. */
export function ChoicePanel<Item extends { title: string }>(props: ChoicePanelProps<Item>) {
  const { panel, title, items, titleOf = (item) => item.title, icon, onChoose } = props
  // Hides the panel before handing the item on, so no handler has to close it.
  function choose(item: Item) {
    panel.current?.setVisible(false)
    onChoose(item)
  }
  return (
    <PopView ref={panel} contentStyle={{ height: scaleSize(500) }}>
      <ScrollView role="group" aria-label={title}>
        {items.length === 0 && <EmptyView />}
        {items.map((item) => (
          <SettingRow
            key={item.title}
            icon={icon}
            title={titleOf(item)}
            withArrow={false}
            onPress={() => choose(item)}
          />
        ))}
      </ScrollView>
    </PopView>
  )
}
