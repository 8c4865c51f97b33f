import { platform } from '@/platform/platform'

/** The running scripts: a package is made for one version, and counts the builds of it. */
export interface BundleVersion {
  /** Eight digits. */
  BundleVersion: string
  BundleBuildVersion: number
}

export interface PackageName {
  /** Of the map module that it brings. */
  key: string
  version: string
  build: number
  /** Without the ending: what the package is signed as. */
  name: string
}

/** Of the packages for this kind of device. */
const packageEnding = () => `.${platform.os}.bundle.zip`

/** What "Forest_00000100_5.android.bundle.zip" says; nothing when it's no package for this device. */
export function readPackageName(fileName: string): PackageName | undefined {
  const ending = packageEnding()
  const name = fileName.endsWith(ending) ? fileName.slice(0, -ending.length) : ''
  const [, key = '', version = '', build = ''] = /^([^_]+)_(?:.*_)?([^_]+)_(\d+)$/.exec(name) ?? []
  return key ? { key, version, build: Number(build), name } : undefined
}

/** Whether a package renews the running scripts. */
export const renews = ({ version, build }: PackageName, running: BundleVersion): boolean =>
  version === running.BundleVersion && build > running.BundleBuildVersion
