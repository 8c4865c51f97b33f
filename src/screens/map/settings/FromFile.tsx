import { OMap } from '@/bridge/EngineBridge'
import { coordMenuData, coordMenuTitle } from '@/store/settingMenus'
import { FileTools } from '@/utils/FileTools'
import { copySystem } from './copySystem'
import { FilterList } from './FilterList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useRead } from './useRead'

export const FromFile = ({ title, cb }: SettingsParams) => (
  <SettingsFrame title={title}>
    <FilterList
      data={useRead(findFiles)}
      menuTitle={coordMenuTitle()}
      menuData={coordMenuData()}
      onItemPress={({ item: { name, path } }) =>
        void copySystem(async () => OMap.copyPrjCoordSysFromFile(path, name.slice(name.lastIndexOf('.'))), cb)
      }
    />
  </SettingsFrame>
)

const findFiles = async () =>
  FileTools.getPathListByFilterDeep(`${await FileTools.getHomeDirectory()}/Quorvi`, 'xml,prj')
