import { AppTabs } from '@/constants/AppTabs'
import { onlineWeb } from '@/platform/onlineService'
import { hasTeamService } from '@/utils/teamService'
import { takesPackages } from './applets/packageKey'
import { mapModuleKeys } from './mapModules/configurations'

/** What this application is called and made of. The store keeps it for all screens. */
export const appConfig = () => ({
  name: 'Orvane Quorvi',
  alias: 'Quorvi',
  /** Of this list. That of the application stands in package.json. */
  version: '0.0.1',
  /** Of the first start; afterwards the user's choice counts. */
  language: 'CN',
  /** Empty: all. */
  supportLanguage: [],
  about: { isShow: true, url: '' },
  // Everything else online needs a service of the team.
  login: hasTeamService() ? ['Online', 'Zandor'] : ['Zandor'],
  tabModules: [...(hasTeamService() ? [AppTabs.Friend, AppTabs.Find] : []), AppTabs.Mine],
  mapModules: [...mapModuleKeys],
  mineModules: [
    'IMPORT',
    'MY_SERVICE',
    'DATA',
    'MARK',
    'MAP',
    'SCENE',
    'BASE_MAP',
    'SYMBOL',
    'TEMPLATE',
    'MyColor',
    ...(takesPackages() ? ['MyApplet'] : []),
    'AIModel',
  ].map((key) => ({ key })),
  infoServer: {
    url: `${onlineWeb}/ServerInfo.geojson`,
    fileName: 'ServerInfo.geojson',
  },
})
