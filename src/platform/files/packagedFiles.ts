import { files } from './files'
import { resolvePath } from './path'

/** Names of what a folder has been given, so that nothing comes back that the user has thrown away. */
const receipt = 'DefaultData/given.json'
/** Folders older than their receipt have this, and all that was given at their time. */
const early = { sign: 'DefaultData/Workspace_EN/Workspace.oxwu', given: 'Data/Template/' }

/**
 * Copies the data that comes with the application into a folder, where it is missing; what the user has changed
 * stays. `defaults/files.json` lists it. What lies under "Data" is the user's from the first day on: once thrown away
 * it doesn't come back.
 */
export async function copyPackagedFiles(folder: string): Promise<void> {
  const at = (name: string) => resolvePath(folder, name)
  const list: string[] = await (await packaged('files.json')).json()
  const given = await givenTo(at, list)
  await Promise.all(
    list
      .filter((name) => !given.has(name))
      .map(async (name) => {
        if (!(await files.exists(at(name)))) await files.write(at(name), await (await packaged(name)).blob())
      }),
  )
  const owned = list.filter(isOwned)
  if (owned.some((name) => !given.has(name))) await files.write(at(receipt), JSON.stringify(owned))
}

const isOwned = (name: string) => name.startsWith('Data/')

async function givenTo(at: (name: string) => string, list: string[]): Promise<ReadonlySet<string>> {
  if (await files.exists(at(receipt))) return new Set<string>(JSON.parse(await files.readText(at(receipt))))
  const isEarly = await files.exists(at(early.sign))
  return new Set(isEarly ? list.filter((name) => name.startsWith(early.given)) : [])
}

async function packaged(name: string): Promise<Response> {
  const response = await fetch(
    `${import.meta.env.BASE_URL}defaults/${name.split('/').map(encodeURIComponent).join('/')}`,
  )
  if (!response.ok) throw new Error(`The packaged file ${name} can't be read: ${response.status}`)
  return response
}
