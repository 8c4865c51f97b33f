import { AppInfo, OLocation, OOnlineService, OSpeechRecognizer, OZandorService } from '@/bridge/EngineBridge'
import { guest } from '@/constants/guest'
import { settings } from '@/constants/settings'
import { getFriend } from '@/conversation'
import { type LanguageCode, words } from '@/language'
import { appState } from '@/platform/appState'
import { backKey } from '@/platform/backKey'
import { onDeviceFault } from '@/platform/files/deviceFault'
import { network } from '@/platform/network'
import { platform } from '@/platform/platform'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { currentAccount } from '@/screens/accounts/session'
import { clearMapData, openWorkspace, setLanguage, setMap2Dto3D, setModules, store } from '@/store'
import { defaultWorkspace } from '@/utils/defaultWorkspace'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { makeAccountFolders } from '@/utils/makeAccountFolders'
import { findTeamService } from '@/utils/teamService'
import { Toast } from '@/utils/toast'
import { version } from '../../../package.json'
import { appConfig } from '../appConfig'
import { back } from '../back'
import { loadAccounts } from './accounts'
import { followOrientation, storeOrientation } from './followOrientation'
import { login, stayLoggedIn } from './login'
import { makeFolders } from './makeFolders'
import { type Missing, runSteps, type Step } from './runSteps'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Does what the back key does; true when that was anything. */
    back?: () => boolean
    getDevice?: () => ReturnType<typeof store.getState>['device']['device']
    /** Forgets what was chosen and set for the open map. */
    clearMapData?: () => Promise<void>
    /** As the settings and the About page show it. */
    APP_VERSION?: string
    SYSTEM_VERSION?: 'x64' | 'x32'
  }
}

/** What may fail without anybody missing it: services that aren't built yet, or don't answer. */
const begin = (work: Promise<unknown>) => void work.catch((error) => console.warn(String(error)))

export interface Started {
  /** What the application begins without. */
  missing: Missing[]
  /** What is left to do once Home shows; answers what is missing then. */
  finish(): Promise<Missing[]>
}

/**
 * Everything between the restored settings and the first page. `onShared` is called whenever data from another
 * application waits to be imported. On a device that this version has prepared before, Home doesn't wait for the files:
 * what they need is looked after as soon as it shows.
 */
export async function start(onShared: () => void): Promise<Started> {
  const share = (isWaiting: boolean | null) => void (isWaiting && onShared())
  const takeOpened = (isThere: boolean) => {
    if (isThere) onShared()
    else Toast.show(words().Prompt.FAILED_TO_IMPORT)
  }
  const files: Step[] = [
    { gives: 'NO_STORAGE', run: () => FileTools.fileIsExist('/') },
    { gives: 'FOLDERS', run: makeFolders },
    { gives: 'DEFAULT_DATA', run: () => FileTools.initUserDefaultData(guest.userName) },
  ]
  /** Whoever came when the device was full gets them as soon as there is room. */
  const own: Step[] = [
    { gives: 'FOLDERS', run: () => unlessGuest(makeAccountFolders) },
    { gives: 'DEFAULT_DATA', run: () => unlessGuest(FileTools.initUserDefaultData) },
  ]
  const last: Step[] = [
    { run: () => FileTools.initPlotLibraries(guest.userName) },
    { run: async () => (await import('@/screens/mine/lists/clearLeftByMaps')).clearLeftByMaps() },
  ]
  const shared: Step[] = [
    { gives: 'SHARED_DATA', run: async () => share(await FileTools.getImportState()) },
    { gives: 'SHARED_DATA', run: () => FileTools.addImportExternalData({ callback: takeOpened }) },
    { run: () => FileTools.getShareResult({ callback: () => {} }) },
    { run: openDefaultWorkspace },
  ]
  const accounts: Step[] = [{ gives: 'ACCOUNTS', run: loadAccounts }, { run: readVersion }]
  const first: Step[] = [
    { run: fillRegistry },
    { run: () => findTeamService(configure) },
    { run: configure },
    { run: () => store.dispatch(setMap2Dto3D(false)) },
    { gives: 'LANGUAGE', run: chooseLanguage },
    { run: listenToDevice },
  ]
  const orientation: Step = { run: followOrientation }

  if ((await records.get(preparedBy).catch(() => undefined)) === version)
    return {
      missing: await runSteps([...first, ...accounts, orientation]),
      finish: () => runSteps([...files, ...own, ...shared, ...last]),
    }
  const missing = await runSteps([...first, ...files, ...accounts, ...own, ...shared, orientation])
  const isPrepared = !missing.includes('FOLDERS') && !missing.includes('DEFAULT_DATA')
  if (isPrepared) begin(records.set(preparedBy, version))
  return { missing, finish: () => runSteps(last) }
}

function unlessGuest(prepare: (userName: string) => Promise<boolean>): Promise<boolean> | true {
  const { userName } = currentAccount()
  return userName === guest.userName || prepare(userName)
}

const configure = () => store.dispatch(setModules(appConfig()))

const records = browserKeyValueStore('state')
const preparedBy = 'prepared by version'

function fillRegistry(): void {
  GLOBAL.BaseMapSize = 1
  GLOBAL.getDevice = () => store.getState().device.device
  GLOBAL.back = back
  GLOBAL.getFriend = getFriend
  GLOBAL.clearMapData = () => store.dispatch(clearMapData())
  GLOBAL.SYSTEM_VERSION = 'x64'
  begin(readBitness())
}

/** Home doesn't need them, so they begin once it shows. Nobody waits for them: one that isn't there holds up nothing. */
export function beginServices(): void {
  begin(OOnlineService.init())
  // Whoever has logged out in a dead spot is out at the service, too.
  network.onChange((isReachable) => isReachable && begin(OOnlineService.init()))
  begin(OZandorService.init())
  const { peripheralDevice } = store.getState().setting
  if (peripheralDevice !== 'local') begin(OLocation.changeDevice(peripheralDevice))
  begin(OSpeechRecognizer.init(settings.speechId[platform.os]))
}

function listenToDevice(): void {
  onDeviceFault((fault) => {
    const { DEVICE_FULL, DEVICE_SILENT } = words().Application
    Toast.show(fault === 'full' ? DEVICE_FULL : DEVICE_SILENT, { duration: Toast.DURATION.TOAST_LONG })
  })
  backKey.listen(back)
  // After a day in the field the session may have run out.
  network.onChange((isReachable) => {
    if (isReachable) begin(login())
  })
  stayLoggedIn()
  appState.onChange((isActive) => {
    if (isActive) void storeOrientation()
  })
}

interface DeviceHints {
  getHighEntropyValues(names: string[]): Promise<{ bitness?: string }>
}

async function readBitness(): Promise<void> {
  const hints = (navigator as { userAgentData?: DeviceHints }).userAgentData
  const { bitness } = (await hints?.getHighEntropyValues(['bitness'])) ?? {}
  if (bitness === '32') GLOBAL.SYSTEM_VERSION = 'x32'
}

/** The configured language at the very first start, then the device's or the user's own. */
async function chooseLanguage(): Promise<void> {
  const { configLangSet, autoLanguage, language } = store.getState().setting
  if (!configLangSet) await store.dispatch(setLanguage(appConfig().language as LanguageCode, true))
  else await store.dispatch(setLanguage(autoLanguage ? 'AUTO' : language))
}

async function readVersion(): Promise<void> {
  const { versionName, versionCode } = await AppInfo.getAppInfo()
  const { BundleVersion, BundleBuildVersion } = await AppInfo.getBundleVersion()
  GLOBAL.APP_VERSION = `V${versionName}_${versionCode}_${BundleVersion}_${BundleBuildVersion}`
}

/** The map screen opens it again when it needs it, so nobody waits for it here. */
async function openDefaultWorkspace(): Promise<void> {
  const server = await defaultWorkspace(store.getState().user.currentUser.userName)
  begin(store.dispatch(openWorkspace({ server })))
}
