import type { LoadingHandle, SimpleDialogHandle } from '@/components'
import type { DeviceRecord } from '@/store'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Does what the back key does; true when that was anything. */
    back?: () => boolean
    getDevice?: () => DeviceRecord
    /** Forgets what belonged to the map that was open. */
    clearMapData?: () => void
    /** Closing the map also leaves its screen. A tool that goes on with another map sets it to false. */
    isBackHome?: boolean
    SimpleDialog?: SimpleDialogHandle | null
    Loading?: LoadingHandle | null
    APP_VERSION?: string
    SYSTEM_VERSION?: 'x64' | 'x32'
  }
}
