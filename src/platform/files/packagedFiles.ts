import { files } from './files'
import { resolvePath } from './path'

/**
 * Copies the data that comes with the application into a folder, where it is missing; what the user has changed
 * stays. `defaults/files.json` lists it. What lies under "Data" is the user's from the first day on: once thrown away
 * it doesn't come back.
 */
export async function copyPackagedFiles(folder: string): Promise<void> {
  const list: string[] = await (await packaged('files.json')).json()
  // The last one is there once all have been copied.
  const isNew = !(await files.exists(resolvePath(folder, list.at(-1) ?? '')))
  for (const name of list) {
    const path = resolvePath(folder, name)
    if ((isNew || !name.startsWith('Data/')) && !(await files.exists(path)))
      await files.write(path, await (await packaged(name)).blob())
  }
}

async function packaged(name: string): Promise<Response> {
  const response = await fetch(
    `${import.meta.env.BASE_URL}defaults/${name.split('/').map(encodeURIComponent).join('/')}`,
  )
  if (!response.ok) throw new Error(`The packaged file ${name} can't be read: ${response.status}`)
  return response
}
