import { createQueue } from '../queue'
import { files } from './files'
import { resolvePath } from './path'

/** Names of what a folder has been given, so that nothing comes back that the user has thrown away. */
const receipt = 'DefaultData/given.json'
/** Folders older than their receipt have this, and all that was given at their time. */
const early = { sign: 'DefaultData/Workspace_EN/Workspace.oxwu', given: 'Data/Template/' }

/** Plot libraries are many small files. Home doesn't wait for them. */
const parts = {
  first: (name: string) => !parts.plots(name),
  plots: (name: string) => name.startsWith('Data/Plotting/'),
}

const inTurn = createQueue()

/**
 * Copies a part of the data that comes with the application into a folder, where it is missing; what the user has changed
 * stays. `defaults/files.json` lists it. What lies under "Data" is the user's from the first day on: once thrown away
 * it doesn't come back.
 */
export const copyPackagedFiles = (folder: string, part: keyof typeof parts): Promise<void> =>
  inTurn(async () => {
    const at = (name: string) => resolvePath(folder, name)
    const list: string[] = JSON.parse(await (await packaged('files.json')).text())
    const given = await givenTo(at, list)
    const wanted = list.filter((name) => parts[part](name) && !given.has(name))
    await Promise.all(
      wanted.map(async (name) => {
        if (!(await files.exists(at(name)))) await files.write(at(name), await packaged(name))
      }),
    )
    const owned = wanted.filter(isOwned)
    if (owned.length > 0) await files.write(at(receipt), JSON.stringify([...given, ...owned]))
  })

const isOwned = (name: string) => name.startsWith('Data/')

async function givenTo(at: (name: string) => string, list: string[]): Promise<ReadonlySet<string>> {
  if (await files.exists(at(receipt))) return new Set<string>(JSON.parse(await files.readText(at(receipt))))
  const isEarly = await files.exists(at(early.sign))
  return new Set(isEarly ? list.filter((name) => name.startsWith(early.given)) : [])
}

/** A first start on a bad network shouldn't lack a file because one connection broke off. */
async function packaged(name: string, tries = 3): Promise<Blob> {
  const address = `${import.meta.env.BASE_URL}defaults/${name.split('/').map(encodeURIComponent).join('/')}`
  try {
    const response = await fetch(address)
    if (!response.ok) throw new Error(`The packaged file ${name} can't be read: ${response.status}`)
    return await response.blob()
  } catch (error) {
    if (tries === 1 || !navigator.onLine) throw error
    await new Promise((resolve) => setTimeout(resolve, 500))
    return packaged(name, tries - 1)
  }
}
