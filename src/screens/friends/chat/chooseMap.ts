import { words } from '@/components/words'
import { ConstPath } from '@/constants/ConstPath'
import { uniqueName } from '@/platform/files/uniqueName'
import { exportWorkspace, store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { MyDataRow } from '../../mine/list/MyData'
import { titleOf } from '../../mine/list/MyData'

/** Lets the user choose one of the own maps and packs it, for `take`. */
export function chooseMap(take: (archive: string, name: string) => void): void {
  NavigationService.navigate('MyMap', {
    title: words().Profile.MAP,
    async getItemCallback({ item }: MyDataRow) {
      const name = titleOf(item)
      const archive = await packMap(name)
      if (!archive) return
      NavigationService.goBack('MyMap')
      take(archive, name)
    },
  })
}

/** An archive of a map with all its data; nothing when that can't be made, which the user has been told. */
async function packMap(name: string): Promise<string | undefined> {
  const folder = `${accountFolder(store.getState().user.currentUser.userName)}${ConstPath.RelativePath.Temp}`
  const zipPath = folder + uniqueName(`${name}.zip`)
  let isPacked = false
  GLOBAL.Loading?.setLoading(true, words().Prompt.EXPORTING)
  try {
    const request = { maps: [name], outPath: `${folder}${name}/${name}.ovwu`, isOpenMap: true, zipPath }
    await store.dispatch(
      exportWorkspace(request, (is) => {
        isPacked = is
      }),
    )
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
  return isPacked ? zipPath : undefined
}
