/*
 * Shows one published item and ties it to the download state in the store. Its progress there
 * decides whether the row shows a percentage; without one, the files of the account tell whether
 * it was fetched before. Fetching runs outside the component and reports through the store, so the
 * row can go away and come back in the middle of it. A tap on the row itself opens the map
 * instead.
 */
import { Text } from 'react-native'
import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { TextBtn } from '@/components'
import { look } from '@/components/look'
import { quietly, useRead } from '@/components/useRead'
import { words } from '@/language'
import { useStore } from '@/store'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { PictureRow } from '../cloud/PictureRow'
import { DownloadEnd } from './DownloadEnd'
import { fetchPublicItem, isFetched } from './fetchPublicItem'
import { changedAt, titleOf } from './publicItem'

interface PublicRowProps {
  item: OnlineDataItem
  /** Where it is published. */
  server?: string
}

/** Something that somebody has published: to be looked at, fetched, and imported then. */
export function PublicRow({ item, server }: PublicRowProps) {
  const userName = useStore(({ user }) => user.currentUser.userName)
  // Downloads are matched by id, as several items may bear the same file name.
  const progress = useStore(({ online }) => online.down.find(({ id }) => id === item.id)?.progress)
  // Compared with undefined because a progress of 0 is a running download, too. When the entry
  // leaves the store this turns false, which makes the read below look at the files again and
  // brings up the import button after a success.
  const isOnItsWay = progress !== undefined
  // biome-ignore lint/correctness/useExhaustiveDependencies: each account has fetched its own
  const [isHere] = useRead(
    async () => !isOnItsWay && isFetched(item),
    [item, isOnItsWay, userName],
    quietly('Nobody knows what was fetched'),
  )

  const { Prompt, Profile } = words()
  const title = titleOf(item)
  const state = isHere ? Prompt.DOWNLOAD_SUCCESSFULLY : Prompt.DOWNLOAD
  const fontSize = size.fontSize.fontSizeSm
  return (
    <PictureRow
      title={title}
      picture={item.thumbnail ?? undefined}
      onPress={() => browse(item, server)}
      detail={[item.nickname, changedAt(item.lastModfiedTime)].map((line) => (
        <Text key={line} numberOfLines={2} style={{ fontSize, color: look.quiet, textAlign: 'left' }}>
          {line}
        </Text>
      ))}
    >
      <DownloadEnd
        title={title}
        size={item.size}
        state={isOnItsWay ? `${progress}%` : state}
        isOnItsWay={isOnItsWay}
        onPress={() => void fetchPublicItem(server, item)}
      >
        {isHere && !isOnItsWay && (
          <TextBtn
            btnText={Profile.IMPORT}
            btnClick={() => NavigationService.navigate('MyLocalData', { userName })}
            width={0}
            textStyle={{ fontSize }}
          />
        )}
      </DownloadEnd>
    </PictureRow>
  )
}

/** Only workspaces have maps to show. */
function browse({ id, type, serviceStatus }: OnlineDataItem, server?: string): void {
  // A type other than WORKSPACE and an unpublished service end in the same message. The id is
  // encoded to stay one segment of the address: "a/b" becomes "a%2Fb".
  if (type === 'WORKSPACE' && serviceStatus !== 'UNPUBLISHED')
    NavigationService.navigate('MyOnlineMap', { uri: `${server}/datas/${encodeURIComponent(id)}.json` })
  else Toast.show(words().Application.NOT_PUBLISHED)
}
