import { createOLanguage } from '@/engine/services/OLanguage'
import { createOLocation } from '@/engine/services/OLocation'
import { createOSpeechRecognizer } from '@/engine/services/OSpeechRecognizer'
import { events } from './events'

const none = async () => ({})

/** How each native service is made out of the engine. A service without operations has no engine behind it yet. */
export const engineServices = {
  OMap: none,
  ODatasource: none,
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
