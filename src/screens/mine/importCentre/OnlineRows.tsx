/*
 * Draws a row for each item that the account has online, with its state and a menu of what can be
 * done with it. The items and the actions on them come from the hook's result that the page passes
 * in, the running downloads from the store, and the id of the running import from the page. A
 * pressed row gives its event and a function for its entries to `openMenu`, so the menu itself
 * stays with the page.
 */
import type { GestureResponderEvent } from 'react-native'
import { getThemeAssets } from '@/assets'
import type { OnlineDataItem } from '@/bridge/EngineBridge'
import type { PopMenuItem } from '@/components'
import { words } from '@/language'
import { stopFetching, useStore } from '@/store'
import { changedAt } from '../../explore/publicItem'
import { titleOf } from '../list/MyData'
import { ImportRow } from './ImportRow'
import { stopImport } from './importItem'
import { importOnlineItem } from './importOnlineItem'
import { isPublic, isPublishable, type useOnlineData } from './useOnlineData'

type OnlineData = ReturnType<typeof useOnlineData>

interface OnlineRowsProps {
  online: OnlineData
  /** Of the import that is running. */
  importedId?: string
  openMenu: (event: GestureResponderEvent, entries: () => PopMenuItem[]) => void
}

/** What the account keeps in its cloud. */
export function OnlineRows({ online, importedId, openMenu }: OnlineRowsProps) {
  const downloads = useStore((state) => state.online.down)
  const names = online.items.map(({ fileName }) => fileName)
  // A name that occurs once has the same first and last index. In ['a', 'b', 'a'] only 'b' is
  // alone, so both rows named 'a' get a note to tell them apart.
  const isAlone = (name: string) => names.indexOf(name) === names.lastIndexOf(name)
  return online.items.map((item) => {
    const fetched = downloads.find(({ id }) => id === item.id)?.progress
    // A download goes before an import: while the store has progress for the item, even 0,
    // stopping ends the fetching. If neither runs, `stop` is undefined, and the row shows its
    // address and offers no CANCEL.
    const stop =
      fetched !== undefined ? () => stopFetching(item.id) : item.id === importedId ? stopImport : undefined
    const place = `${online.address}/mycontent/datas/${item.id}`
    return (
      <ImportRow
        key={item.id}
        name={titleOf({ name: item.fileName })}
        line={
          stop
            ? words().Prompt.IMPORTING + (fetched === undefined ? '' : ` ${fetched} %`)
            : `${words().Profile.PATH}:${place}`
        }
        // Whatever is shared again lies beside what was there, and is deleted at a tap.
        note={isAlone(item.fileName) ? undefined : changedAt(item.lastModfiedTime)}
        icon={getThemeAssets().share.online}
        isBusy={stop !== undefined}
        fetched={fetched}
        onPress={(event) => openMenu(event, () => entriesOf(item, online, stop))}
      />
    )
  })
}

function entriesOf(item: OnlineDataItem, online: OnlineData, stop?: () => void): PopMenuItem[] {
  const { Prompt, Profile } = words()
  const visibility = isPublic(item) ? Profile.SET_AS_PRIVATE_DATA : Profile.SET_AS_PUBLIC_DATA
  return [
    ...(stop ? [{ title: Prompt.CANCEL, action: stop }] : []),
    { title: Profile.IMPORT_DATA, action: () => void importOnlineItem(item) },
    ...(isPublishable(item)
      ? [{ title: Profile.PUBLISH_SERVICE, action: () => void online.publish(item) }]
      : []),
    { title: Profile.DELETE_DATA, action: () => void online.remove(item) },
    ...(item.authorizeSetting ? [{ title: visibility, action: () => void online.turnPublic(item) }] : []),
  ]
}
