/*
 * Holds the version that the packing script names equal to what createAppInfo reports, with build
 * 0.
 */
import { expect, test } from 'vitest'
import { bundleVersion } from '../../../host/packScripts.mjs'
import { createAppInfo } from './AppInfo'

test('newer scripts are packed for the version that devices run', async () => {
  expect(await createAppInfo().getBundleVersion()).toEqual({
    BundleVersion: bundleVersion(),
    BundleBuildVersion: 0,
  })
})
