import { createAppInfo } from '@/engine/services/AppInfo'
import { createConfigUtils } from '@/engine/services/ConfigUtils'
import { createOLanguage } from '@/engine/services/OLanguage'
import { setAccount } from './engine'

/** What the first page needs. These services are there at once and need no map. */
export const startServices = {
  OLanguage: async () => createOLanguage(),
  ConfigUtils: async () => createConfigUtils({ setAccount }),
  AppInfo: async () => createAppInfo(),
}
