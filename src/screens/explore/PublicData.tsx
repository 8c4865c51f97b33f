import { useRef, useState } from 'react'
import { Image, Pressable, StyleSheet } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Container, DropdownView, type DropdownViewHandle } from '@/components'
import { words } from '@/components/words'
import { PublicDataSearchMenu, wholeSearch } from './PublicDataSearchMenu'
import { PublicList } from './PublicList'
import { PublicRow } from './PublicRow'
import { usePublicData } from './usePublicData'

/** What people have published, to be searched and fetched. */
export function PublicData() {
  const [search, setSearch] = useState(wholeSearch)
  const { items, server, ...list } = usePublicData(search)
  const menu = useRef<DropdownViewHandle>(null)
  const { Find } = words()
  return (
    <Container
      headerProps={{
        title: Find.PUBLIC_DATA,
        headerRight: (
          <Pressable
            role="button"
            aria-label={Find.CONFIRM}
            aria-haspopup="dialog"
            onPress={() => menu.current?.setVisible(true)}
            style={({ pressed }) => [styles.filter, pressed && styles.held]}
          >
            <Image source={getThemeAssets().find.filter} style={styles.icon} />
          </Pressable>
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

const styles = StyleSheet.create({
  filter: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.6 },
  icon: { width: 28, height: 28 },
})
