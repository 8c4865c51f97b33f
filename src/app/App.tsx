/*
 * Runs the start of the application once and swaps the loading view for the pages when its first
 * part is done. What the start reports, missing parts and shared data, is kept in state here and
 * becomes dialogs over the pages. Pages also puts the handles of the save question, the page
 * dialog and the loading overlay on GLOBAL, where other code reaches them without props. The
 * dialogs sit in separate DialogFaults, so one that breaks down leaves the others and the
 * navigator standing.
 */
import { useEffect, useState } from 'react'
import { prepareMap } from '@/bridge/EngineBridge'
import { Loading, type LoadingHandle, type SimpleDialogHandle } from '@/components'
import { startConversation } from '@/conversation'
import { getLanguage, loadLanguage } from '@/language'
import { watchCertificate } from '@/platform/certificateEnd'
import { keepOnDevice } from '@/platform/installation'
import { tellStarted } from '@/platform/loadedScripts'
import { saveOpenMap } from '@/screens/map/saveOrLeave'
import { setAgreeToProtocol, store, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { AgreementDialog } from './AgreementDialog'
import { CertificateDialog } from './CertificateDialog'
import { DarkScreenDialog } from './DarkScreenDialog'
import { DialogFault } from './DialogFault'
import { MissingDialog } from './MissingDialog'
import { AppNavigator } from './navigator/AppNavigator'
import { PageDialog } from './PageDialog'
import { pages } from './pages'
import { SaveView } from './SaveView'
import { SharedDataDialog } from './SharedDataDialog'
import { loadMapModules } from './startUp/accounts'
import { login } from './startUp/login'
import type { Missing } from './startUp/runSteps'
import { beginServices, start } from './startUp/start'
import { ToastHost } from './ToastHost'
import { tellMissingParts } from './tellMissingParts'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** The dialog and the overlay over all pages; there once the application is ready. */
    SimpleDialog?: SimpleDialogHandle | null
    /**
     * React writes null here when the overlay unmounts, so callers have to allow for both null and
     * undefined.
     */
    Loading?: LoadingHandle | null
  }
}

/** The whole application: first its start, then its pages with what hangs above them all. */
export function App() {
  const [isReady, setReady] = useState(false)
  const [missing, setMissing] = useState<Missing[]>([])
  // May turn true while the start is still running; the dialog waits for isReady as well.
  const [hasSharedData, setSharedData] = useState(false)
  const [loading, setLoading] = useState('Loading')
  const language = useStore(({ setting }) => setting.language)

  useEffect(() => {
    const begin = async () => {
      const { missing, finish } = await start(() => setSharedData(true))
      setMissing(missing)
      setReady(true)
      // setReady only asks for a new render. Waiting for a drawn frame lets the pages appear
      // before the services and the conversation begin their work.
      await drawn()
      tellStarted()
      beginServices()
      startConversation()
      // Not awaited: a slow or failed login holds up neither the rest of the start nor the pages.
      login().catch((error) => console.warn(`Nobody is logged in again: ${error}`))
      const more = await finish()
      // The dialog may have been closed while finish ran. Adding to the current list instead of
      // the first one means that only the late parts are then shown, not the dismissed ones again.
      setMissing((before) => [...before, ...more])
      // The tile that is tapped first finds its map's code on the device and awake.
      await Promise.all([prepareMap(), pages.MapView.load()]).catch((error) => console.warn(String(error)))
      keepOnDevice()
      void watchCertificate()
    }
    void begin()
  }, [])
  useEffect(() => {
    // The text is also the key of the loading view, so a new text mounts a new view. Until the
    // words are there, or if they can't be loaded, the initial text stays.
    const translate = () => setLoading(getLanguage(language).Prompt.LOADING)
    loadLanguage(language).then(translate, () => {})
  }, [language])
  useEffect(tellMissingParts, [])

  return (
    <>
      {isReady ? <Pages /> : <Loading key={loading} info={loading} />}
      <DialogFault>
        {isReady && hasSharedData && <SharedDataDialog onClose={() => setSharedData(false)} />}
      </DialogFault>
      <DialogFault>
        {isReady && missing.length > 0 && <MissingDialog missing={missing} onClose={() => setMissing([])} />}
      </DialogFault>
      <ToastHost />
    </>
  )
}

/** The browser has drawn what it was given before. */
const drawn = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))

function Pages() {
  const tabModules = useStore(({ appConfig }) => appConfig.tabModules)
  const userName = useStore(({ user }) => user.currentUser.userName)
  const language = useStore(({ setting }) => setting.language)
  const isAgreed = useStore(({ setting }) => setting.isAgreeToProtocol)
  useEffect(() => {
    void loadMapModules(userName ?? '')
  }, [userName])
  return (
    <>
      {tabModules && tabModules.length > 0 && <AppNavigator tabModules={tabModules} />}
      {/* What they ask is the business of one account. */}
      <DialogFault>
        <SaveView
          key={`${language} ${userName}`}
          ref={(view) => {
            // React hands over null when the view goes and the handle when it comes. On a change
            // of user or language the key mounts a new view; the old one is detached first, so its
            // null can't overwrite the new handle.
            GLOBAL.SaveMapView = view
          }}
          save={saveOpenMap}
        />
      </DialogFault>
      <DialogFault>
        <PageDialog
          key={userName}
          ref={(dialog) => {
            GLOBAL.SimpleDialog = dialog
          }}
        />
      </DialogFault>
      <DialogFault>
        {isAgreed ? (
          <CertificateDialog />
        ) : (
          <AgreementDialog confirm={(agreed) => void store.dispatch(setAgreeToProtocol(agreed))} />
        )}
      </DialogFault>
      <DialogFault>
        <DarkScreenDialog />
      </DialogFault>
      <DialogFault>
        <Loading
          initLoading={false}
          ref={(loading) => {
            GLOBAL.Loading = loading
          }}
        />
      </DialogFault>
    </>
  )
}
