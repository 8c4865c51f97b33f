import { FileTools } from '../FileTools'

/** The first of "Name.zip", "Name_1.zip", … that nothing in the folder is called. Makes the folder when it is missing. */
export async function getAvailableFileName(folder: string, name: string, ending: string): Promise<string> {
  if (!(await FileTools.fileIsExist(folder))) await FileTools.createDirectory(folder)
  let free = `${name}.${ending}`
  for (let number = 1; await FileTools.fileIsExist(`${folder}/${free}`); number++)
    free = `${name}_${number}.${ending}`
  return free
}
