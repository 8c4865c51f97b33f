import { useEffect, useState } from 'react'
import { Loading } from '@/components'
import { setMapModule, setModules, store, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { ToastHost } from '@/utils/toastHost'
import { appConfig } from './appConfig'
import { mapModules } from './mapModules/configurations'
import { AppNavigator } from './navigator/AppNavigator'

export function App() {
  const tabModules = useStore(({ appConfig }) => appConfig.tabModules)
  const [isInit, setInit] = useState(false)
  useEffect(() => {
    GLOBAL.getDevice = () => store.getState().device.device
    store.dispatch(setModules(appConfig))
    store.dispatch(setMapModule(mapModules))
    setInit(true)
  }, [])
  return (
    <>
      {isInit && tabModules ? <AppNavigator tabModules={tabModules} /> : <Loading info="Loading" />}
      <ToastHost />
    </>
  )
}
