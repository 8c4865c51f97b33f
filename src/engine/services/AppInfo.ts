import { loadedScripts } from '@/platform/loadedScripts'
import { version } from '../../../package.json'

/** 10203 for "1.2.3": grows with every release. */
const code = version.split('.').reduce((number, part) => number * 100 + Number.parseInt(part, 10), 0)

export function createAppInfo() {
  return {
    getAppInfo: async () => ({ versionName: version, versionCode: code }),
    /** The scripts that came with the application are build 0 of their version. */
    async getBundleVersion() {
      const build = /_(\d+)$/.exec((await loadedScripts()) ?? '')?.[1]
      return { BundleVersion: String(code).padStart(8, '0'), BundleBuildVersion: Number(build ?? 0) }
    },
  }
}
