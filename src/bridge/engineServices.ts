import { createAttributeOperations } from '@/engine/services/attributes'
import { createODatasource } from '@/engine/services/ODatasource'
import { createOLanguage } from '@/engine/services/OLanguage'
import { createOLocation } from '@/engine/services/OLocation'
import { createOSpeechRecognizer } from '@/engine/services/OSpeechRecognizer'
import { engine } from './engine'
import { events } from './events'

const none = async () => ({})

/** How each native service is made out of the engine. A service without operations has no engine behind it yet. */
export const engineServices = {
  OMap: async () => {
    const session = await engine()
    return { ...createAttributeOperations(session) }
  },
  ODatasource: async () => createODatasource(await engine()),
  OPlot: none,
  OCollector: none,
  OCartography: none,
  OLocation: async () => createOLocation({ events }),
  OSpeechRecognizer: async () => createOSpeechRecognizer(),
  OLanguage: async () => createOLanguage(),
  ConfigUtils: none,
  AppInfo: none,
}

export type EngineServices = {
  [Name in keyof typeof engineServices]: Awaited<ReturnType<(typeof engineServices)[Name]>>
}
