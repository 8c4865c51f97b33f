/*
 * Keeps the current search as state and passes it to the hook that reads, whose items become rows
 * while the rest of its answer steers the list. The button in the header opens a menu that edits
 * the same state, so a change there leads straight to a new call of the hook.
 */
import { useRef, useState } from 'react'
import { getThemeAssets } from '@/assets'
import { Container, DropdownView, type DropdownViewHandle, HeaderButton } from '@/components'
import { words } from '@/language'
import { PublicDataSearchMenu, wholeSearch } from './PublicDataSearchMenu'
import { PublicList } from './PublicList'
import { PublicRow } from './PublicRow'
import { usePublicData } from './usePublicData'

/** What people have published, to be searched and fetched. */
export function PublicData() {
  const [search, setSearch] = useState(wholeSearch)
  // What remains in list is spread into PublicList, so the hook and that component's props have to
  // change together.
  const { items, server, ...list } = usePublicData(search)
  const menu = useRef<DropdownViewHandle>(null)
  const { Find } = words()
  return (
    <Container
      headerProps={{
        title: Find.PUBLIC_DATA,
        headerRight: (
          <HeaderButton
            icon={getThemeAssets().find.filter}
            aria-label={Find.CONFIRM}
            aria-haspopup="dialog"
            onPress={() => menu.current?.setVisible(true)}
          />
        ),
      }}
    >
      <PublicList {...list}>
        {items.map((item) => (
          <PublicRow key={item.id} item={item} server={server} />
        ))}
      </PublicList>
      <DropdownView ref={menu}>
        <PublicDataSearchMenu
          search={search}
          setParams={(changes) => setSearch((before) => ({ ...before, ...changes }))}
          close={() => menu.current?.setVisible(false)}
        />
      </DropdownView>
    </Container>
  )
}
