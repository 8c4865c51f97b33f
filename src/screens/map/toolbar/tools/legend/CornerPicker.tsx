import { MultiPicker } from '@/components'
import { words } from '@/language'
import { changeLegend, legendLook } from './legendLook'
import { corners } from './legendMenu'

/** Chooses the corner of the map for the legend. It stays open, so that one corner after another can be tried. */
export function CornerPicker({ cancel }: { cancel: () => void }) {
  const texts = words().Map_Main_Menu
  const children = corners.map(({ title, value }) => ({ key: texts[title], value }))
  const present = children.find(({ value }) => value === legendLook().legendPosition)
  return (
    <MultiPicker
      popData={[{ key: texts.LEGEND_POSITION, children, initItem: present, selectedItem: present }]}
      viewableItems={3}
      confirm={([choice]) => {
        if (choice?.selectedItem) changeLegend({ legendPosition: choice.selectedItem.value })
      }}
      cancel={cancel}
    />
  )
}
