/*
 * Lists packages page by page, each with its download state, and offers a reset that empties the
 * folder of fetched bundles. The list comes from usePages, the state of a row from
 * usePackageState, and a tap on the row's end starts fetchPackage. After a successful reset the
 * scripts are loaded anew.
 */
import { useEffect, useRef } from 'react'
import { Text } from 'react-native'
import { Container, type ContainerHandle, TextBtn } from '@/components'
import { isMeant } from '@/components/isMeant'
import { look } from '@/components/look'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { PictureRow } from '@/screens/cloud/PictureRow'
import { DownloadEnd } from '@/screens/explore/DownloadEnd'
import { PublicList } from '@/screens/explore/PublicList'
import { changedAt } from '@/screens/explore/publicItem'
import { usePages } from '@/screens/explore/usePages'
import { size } from '@/styles'
import { FileTools } from '@/utils/FileTools'
import { Toast } from '@/utils/toast'
import { fetchPackage, findPackages, type Package, reloadBundle } from './packages'
import { usePackageState } from './usePackageState'

/** Newer scripts for this version, and the way back to those that the application came with. */
export function Applet() {
  const container = useRef<ContainerHandle>(null)
  // Everything but the items, reload included, is passed on to PublicList as it is.
  const { items, ...list } = usePages(findPackages)
  // biome-ignore lint/correctness/useExhaustiveDependencies: read when the page opens, and then when asked
  useEffect(() => void list.reload(), [])

  async function reset() {
    const { Find } = words()
    const lying = await FileTools.getPathList(ConstPath.BundlesPath)
    // An empty folder means that nothing fetched is in use, so there is nothing to ask or delete.
    if (lying.length === 0) return Toast.show(Find.APPLET_OLD_VERSION_ALREADY)
    if (!(await isMeant(Find.APPLET_RESET_OLD_VERSION, Find.RESET))) return
    container.current?.setLoading(true, Find.APPLET_RESETTING)
    // The folder is deleted whole and made again, as it has to exist afterwards. If deleting
    // fails, creating is not tried. Either failure leads to the message below instead of a reload.
    const isEmpty =
      (await FileTools.deleteFile(ConstPath.BundlesPath)) &&
      (await FileTools.createDirectory(ConstPath.BundlesPath))
    if (isEmpty) return reloadBundle()
    container.current?.setLoading(false)
    Toast.show(Find.APPLET_RESET_FAILED)
  }
  const { Find } = words()
  return (
    <Container
      ref={container}
      headerProps={{
        title: Find.APPLET,
        headerRight: <TextBtn btnText={Find.RESET} btnClick={() => void reset()} />,
      }}
    >
      <PublicList {...list}>
        {items.map((item) => (
          <AppletBundleItem key={item.id} item={item} />
        ))}
      </PublicList>
    </Container>
  )
}

function AppletBundleItem({ item }: { item: Package }) {
  // A tap on the row itself only shows a message; fetching hangs on the end of the row.
  return (
    <PictureRow
      title={item.name}
      picture={item.thumbnail ?? undefined}
      onPress={() => Toast.show(words().Application.NOT_PUBLISHED)}
      detail={
        <Text style={{ color: look.quiet, fontSize: size.fontSize.fontSizeSm, textAlign: 'left' }}>
          {changedAt(item.lastModfiedTime)}
        </Text>
      }
    >
      <DownloadEnd
        {...usePackageState(item)}
        title={item.name}
        size={item.size}
        onPress={() => void fetchPackage(item)}
      />
    </PictureRow>
  )
}
