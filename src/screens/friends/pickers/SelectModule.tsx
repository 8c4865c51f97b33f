import { ScrollView } from 'react-native'
import { Container } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { words } from '@/language'
import { useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { MyDataRow } from '../../mine/list/MyData'
import { titleOf } from '../../mine/list/MyData'
import { coworkCopy } from '../coworkCopy'
import { type Launcher, launchers, openCoworkMap } from '../openCoworkMap'

interface SelectModuleProps {
  /** Takes the module and its place, and goes on from there; otherwise the page asks for the map. */
  callBack?: (launcher: Launcher, index: number) => void
}

/** Lets the user choose how a map is opened for working on it together, and then the map. */
export function SelectModule({ callBack }: SelectModuleProps) {
  const modules = useStore(({ mapModules }) => mapModules.modules)
  const language = useStore(({ setting }) => setting.language)
  const { Friends, Map_Module } = words()

  function chooseMap(launcher: Launcher, index: number) {
    NavigationService.navigate('MyMap', {
      title: Friends.SELECT_MAP,
      purpose: coworkCopy(),
      getItemCallback: ({ item }: MyDataRow) =>
        void openCoworkMap(launcher, index, { name: titleOf(item), path: item.path ?? '' }),
    })
  }
  return (
    <Container headerProps={{ title: Friends.SELECT_MODULE }}>
      <ScrollView>
        {launchers(modules, language).map(
          (launcher, index) =>
            launcher.title !== Map_Module.MAP_3D && (
              <SettingRow
                key={launcher.key}
                icon={launcher.moduleImage}
                title={launcher.title}
                onPress={() => (callBack ?? chooseMap)(launcher, index)}
              />
            ),
        )}
      </ScrollView>
    </Container>
  )
}
