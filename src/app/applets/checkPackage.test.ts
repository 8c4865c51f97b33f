/*
 * Packs a small package with the host's own scripts, unzips it and gives it to `checkPackage`, so
 * that packing and checking are tested against each other. Each refusal begins with a good package
 * and spoils one thing: the files, the name asked for or the key. The last table is about file
 * names alone.
 */
import { BlobReader, BlobWriter, type FileEntry, ZipReader } from '@zip.js/zip.js'
import { expect, test } from 'vitest'
import { newKey, publicHalf } from '../../../host/packageKey.mjs'
import { packScripts } from '../../../host/packScripts.mjs'
import { checkPackage } from './checkPackage'
import { readPackageName, renews } from './packageName'

const key = newKey()
const name = 'Forest_00000100_5'
const page = new TextEncoder().encode('<p>new</p>')

/**
 * Gives the files by their paths in the archive, the label and the signature among them, as
 * `checkPackage` expects them.
 */
async function filesOf(archive: Blob): Promise<Map<string, Blob>> {
  const entries = (await new ZipReader(new BlobReader(archive)).getEntries()) as FileEntry[]
  return new Map(
    await Promise.all(
      entries.map(async (entry) => [entry.filename, await entry.getData(new BlobWriter())] as const),
    ),
  )
}

test('gives out what was signed', async () => {
  const files = await filesOf(await packScripts(name, new Map([['index.html', page]]), key))
  const scripts = await checkPackage(publicHalf(key), name, files)
  // The label and the signature are in the archive too, but aren't given out as scripts.
  expect([...scripts.keys()]).toEqual(['index.html'])
})

// Each row has what is wrong, the name asked for, a change to the files and the key that the
// application knows. Without the last it is the signer's own; an empty string stays empty, since a
// default replaces only `undefined`.
test.each<[string, string, (files: Map<string, Blob>) => void, string?]>([
  ['a changed file', name, (files) => files.set('index.html', new Blob(['<p>evil</p>']))],
  ['one more file', name, (files) => files.set('assets/evil.js', new Blob(['']))],
  ['a missing file', name, (files) => files.delete('index.html')],
  ['another list of files', name, (files) => files.set('package.json', new Blob(['{}']))],
  ['no signature', name, (files) => files.delete('package.sig')],
  ['another name', 'Forest_00000100_6', () => {}],
  ['another key', name, () => {}, publicHalf(newKey())],
  ['an application without a key', name, () => {}, ''],
])('refuses %s', async (_, asked, change, known = publicHalf(key)) => {
  const files = await filesOf(await packScripts(name, new Map([['index.html', page]]), key))
  change(files)
  // Each refusal begins with the name asked for, so an unrelated error without that name doesn't
  // pass.
  await expect(checkPackage(known, asked, files)).rejects.toThrow(asked)
})

// In "Forest_of_Ann_00000100_5" the key is "Forest", and what stands between it and the version is
// skipped. "Forest_5" has no version and can't be read at all.
test.each([
  ['Forest_00000100_5.android.bundle.zip', true],
  ['Forest_of_Ann_00000100_5.android.bundle.zip', true],
  ['Forest_00000100_4.android.bundle.zip', false],
  ['Forest_00000099_9.android.bundle.zip', false],
  ['Forest_00000100_5.ios.bundle.zip', false],
  ['Forest_5.android.bundle.zip', false],
])('"%s" renews build 4 of the running version: %s', (fileName, isNewer) => {
  const found = readPackageName(fileName)
  const running = { BundleVersion: '00000100', BundleBuildVersion: 4 }
  // A name that can't be read counts as not newer.
  expect(found !== undefined && renews(found, running)).toBe(isNewer)
})
