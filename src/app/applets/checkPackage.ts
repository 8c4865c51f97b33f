/** What a package says of itself, signed: its name without the ending, and the digest of each of its files. */
interface PackageLabel {
  name: string
  files: Record<string, string>
}

const label = 'package.json'
const signature = 'package.sig'
const curve = { name: 'ECDSA', namedCurve: 'P-256' }

const bytesOf = (base64: string) => Uint8Array.from(atob(base64), (char) => char.charCodeAt(0))

async function digestOf(content: Blob): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', await content.arrayBuffer())
  return btoa(String.fromCharCode(...new Uint8Array(digest)))
}

/**
 * The scripts of a package. Rejects unless whoever holds the other half of `key` has signed exactly these files under
 * exactly this name.
 */
export async function checkPackage(
  key: string,
  name: string,
  files: ReadonlyMap<string, Blob>,
): Promise<Map<string, Blob>> {
  const refuse = (reason: string): never => {
    throw Object.assign(new Error(`${name} ${reason}`), { code: 'unsafe-archive' })
  }
  const scripts = new Map(files)
  const [said, sign] = [files.get(label), files.get(signature)]
  if (!said || !sign || !key) return refuse('is signed by nobody')
  const known = await crypto.subtle.importKey('spki', bytesOf(key), curve, false, ['verify'])
  const isGenuine = await crypto.subtle.verify(
    { name: 'ECDSA', hash: 'SHA-256' },
    known,
    await sign.arrayBuffer(),
    await said.arrayBuffer(),
  )
  if (!isGenuine) return refuse('is signed by somebody else')
  const { name: ownName, files: digests }: PackageLabel = JSON.parse(await said.text())
  if (ownName !== name) return refuse(`was signed as ${ownName}`)
  scripts.delete(label)
  scripts.delete(signature)
  if (scripts.size !== Object.keys(digests).length) return refuse('has other files than were signed')
  for (const [path, content] of scripts)
    if (!Object.hasOwn(digests, path) || digests[path] !== (await digestOf(content)))
      return refuse(`has another ${path} than was signed`)
  return scripts
}
