import { version } from '../../../package.json'

/** 10203 for "1.2.3": grows with every release. */
const code = version.split('.').reduce((number, part) => number * 100 + Number.parseInt(part, 10), 0)

/** The application and its scripts come as one here, so their versions are one too. */
export function createAppInfo() {
  return {
    getAppInfo: async () => ({ versionName: version, versionCode: code }),
    getBundleVersion: async () => ({ BundleVersion: version, BundleBuildVersion: code }),
  }
}
