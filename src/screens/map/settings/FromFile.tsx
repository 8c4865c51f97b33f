/*
 * Finds the xml and prj files in a folder below the home directory, offers them in a FilterList
 * and copies the coordinate system from the one tapped. The result goes to `cb` by way of
 * copySystem.
 */
import { OMap } from '@/bridge/EngineBridge'
import { useReadList } from '@/components/useRead'
import { coordMenuData, coordMenuTitle } from '@/store/settingMenus'
import { FileTools } from '@/utils/FileTools'
import { copySystem } from './copySystem'
import { FilterList } from './FilterList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'

export function FromFile({ title, cb }: SettingsParams) {
  const [files] = useReadList(findFiles, [])
  return (
    <SettingsFrame title={title}>
      <FilterList
        data={files}
        menuTitle={coordMenuTitle()}
        menuData={coordMenuData()}
        onItemPress={({ item: { name, path } }) =>
          void copySystem(
            async () => OMap.copyPrjCoordSysFromFile(path, name.slice(name.lastIndexOf('.'))),
            cb,
          )
        }
      />
    </SettingsFrame>
  )
}

/**
 * The home directory has to be awaited first, as the path to search is built from it.
 */
const findFiles = async () =>
  FileTools.getPathListByFilterDeep(`${await FileTools.getHomeDirectory()}/Quorvi`, 'xml,prj')
