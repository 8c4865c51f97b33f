import { createOLanguage } from '@/engine/services/OLanguage'

const none = async () => ({})

/** How each native service is made out of the engine. A service without operations has no engine behind it yet. */
export const engineServices = {
  OMap: none,
  ODatasource: none,
  OPlot: none,
  OCollector: none,
  OCartography: none,
  OLocation: none,
  OSpeechRecognizer: none,
  OLanguage: async () => createOLanguage(),
  ConfigUtils: none,
  AppInfo: none,
}

export type EngineServices = {
  [Name in keyof typeof engineServices]: Awaited<ReturnType<(typeof engineServices)[Name]>>
}
