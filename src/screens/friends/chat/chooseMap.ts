import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { type MyDataRow, titleOf } from '../../mine/list/MyData'
import { maps } from '../../mine/lists/fileLists'
import { parcelOf } from '../../mine/sharing/parcelOf'
import { writtenForChat } from '../../mine/sharing/targets'

/** Lets the user choose one of the own maps, and hands an archive of it to `take`. */
export function chooseMap(take: (archive: string, name: string) => void): void {
  NavigationService.navigate('MyMap', {
    title: words().Profile.MAP,
    async getItemCallback(row: MyDataRow) {
      const name = titleOf(row.item)
      const archive = await writtenForChat(parcelOf(maps, [row], name, 'zip'))
      if (!archive) return
      NavigationService.goBack('MyMap')
      take(archive, name)
    },
  })
}
