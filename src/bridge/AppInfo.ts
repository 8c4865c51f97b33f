import { forward } from './operations'

/** Versions of the installed application and of its scripts. */
export const AppInfo = forward('AppInfo', { getAppInfo: [], getBundleVersion: [] })
