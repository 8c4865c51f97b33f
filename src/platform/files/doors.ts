import { createListeners } from '../listeners'
import { files } from './files'
import { extension, lastName } from './path'
import { readableName } from './safeName'

/** What comes in from outside waits here until the user has said whether to import it. */
export const importFolder = '/Quorvi/Import'
const importArchive = 'import.zip'

/** Lets the user choose files of the device; none when they think better of it. */
export function pickFiles(options: { accept?: string; several?: boolean } = {}): Promise<File[]> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = options.accept ?? ''
  input.multiple = options.several ?? false
  // Some browsers drop an input that is in no page before the user has chosen.
  input.hidden = true
  document.body.append(input)
  return new Promise<File[]>((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]))
    input.addEventListener('cancel', () => resolve([]))
    input.click()
  }).finally(() => input.remove())
}

/** Takes files that are dropped on an element. The answer ends it. */
export function onFilesDropped(target: HTMLElement, listener: (files: File[]) => void): () => void {
  const over = (event: DragEvent) => {
    if (event.dataTransfer?.types.includes('Files')) event.preventDefault()
  }
  const drop = (event: DragEvent) => {
    const items = [...(event.dataTransfer?.items ?? [])].filter((item) => item.kind === 'file')
    const dropped = items
      .filter((item) => !item.webkitGetAsEntry()?.isDirectory)
      .map((item) => item.getAsFile())
    if (dropped.length === 0) return
    event.preventDefault()
    listener(dropped.filter((file) => file !== null))
  }
  target.addEventListener('dragover', over)
  target.addEventListener('drop', drop)
  return () => {
    target.removeEventListener('dragover', over)
    target.removeEventListener('drop', drop)
  }
}

/**
 * Puts files from outside into a folder of ours, under readable and free names; answers their paths. Archives in the import
 * folder are "import.zip", "import_1.zip", …
 */
export async function takeIn(incoming: File[], folder = importFolder): Promise<string[]> {
  const paths: string[] = []
  for (const file of incoming) {
    const isForImport = folder === importFolder && extension(file.name) === 'zip'
    const name = isForImport ? importArchive : readableName(file.name)
    const path = `${folder}/${await files.freeName(folder, name)}`
    await files.write(path, file)
    paths.push(path)
  }
  return paths
}

interface LaunchQueue {
  setConsumer(consumer: (launch: { files?: FileSystemFileHandle[] }) => void): void
}

/**
 * Takes in what other applications open with Quorvi, from now on and at this start, and tells when it is there. No
 * paths: it could not be taken in.
 */
export function onFilesHandedIn(listener: (paths: string[]) => void): void {
  const queue = (window as { launchQueue?: LaunchQueue }).launchQueue
  queue?.setConsumer(async ({ files: handles = [] }) => {
    if (handles.length === 0) return
    const opened = Promise.all(handles.map((handle) => handle.getFile()))
    const paths = await opened.then(takeIn).catch((error) => {
      console.warn(`What was opened with Quorvi can't be taken in: ${error}`)
      return []
    })
    listener(paths)
  })
}

/** The service worker keeps shared files here until the page asks for them. */
const sharedFiles = 'shared-files'

/** Takes in what other applications have shared to Quorvi. */
export async function takeInShared(): Promise<string[]> {
  if (!globalThis.caches) return []
  const waiting = await caches.open(sharedFiles)
  const paths: string[] = []
  for (const request of await waiting.keys()) {
    const response = await waiting.match(request)
    const name = new URL(request.url).searchParams.get('name')?.trim() || 'shared'
    if (response) paths.push(...(await takeIn([new File([await response.blob()], name)])))
    await waiting.delete(request)
  }
  return paths
}

interface SavePicker {
  showSaveFilePicker?(options: { suggestedName: string }): Promise<FileSystemFileHandle>
}

/** A file that is only written once somebody wants it; `write` answers its path. */
export interface FileToWrite {
  name: string
  write(): Promise<string>
}

/**
 * Gives the user a file to keep outside of Quorvi. False when they think better of it. `whenRead` is told when the file
 * may go.
 */
export async function saveToDevice(file: string | FileToWrite, whenRead?: () => unknown): Promise<boolean> {
  const { name, write } = typeof file === 'string' ? { name: lastName(file), write: async () => file } : file
  const picker = window as SavePicker
  if (!picker.showSaveFilePicker) {
    const { content, loan } = await files.lend(await write())
    download(content, name, async () => {
      await files.giveBack(loan)
      await whenRead?.()
    })
    return true
  }
  return unlessCancelled(async () => {
    // Browsers open it only right after a tap, so it comes first.
    const target = await picker.showSaveFilePicker!({ suggestedName: name })
    const { content, loan } = await files.lend(await write())
    try {
      await content.stream().pipeTo(await target.createWritable())
    } finally {
      await files.giveBack(loan)
    }
  }).finally(() => whenRead?.())
}

const shareListeners = createListeners<boolean>('shares')

/** Tells after each share whether it was done. */
export const onShared = shareListeners.add

/**
 * Shares a file with another application. Where the browser can't, the user saves it. False when they think better of it.
 * `whenRead` is told when the file may go.
 */
export async function share(path: string, whenRead?: () => unknown): Promise<boolean> {
  const done = await offer(path, whenRead)
  shareListeners.tell(done)
  return done
}

async function offer(path: string, whenRead?: () => unknown): Promise<boolean> {
  const { content, loan } = await files.lend(path)
  const shared = { files: [new File([content], lastName(path), { type: content.type })] }
  if (!navigator.canShare?.(shared)) {
    await files.giveBack(loan)
    return saveToDevice(path, whenRead)
  }
  return unlessCancelled(() => navigator.share(shared)).finally(async () => {
    await files.giveBack(loan)
    await whenRead?.()
  })
}

/** However large a file is, by then the browser has put it among the downloads, in ms. */
const downloadTime = 600_000

/** The browser tells nobody when it has read the file. */
function download(content: Blob, name: string, letGo: () => unknown): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(content)
  link.download = name
  link.click()
  setTimeout(() => {
    URL.revokeObjectURL(link.href)
    letGo()
  }, downloadTime)
}

async function unlessCancelled(work: () => Promise<void>): Promise<boolean> {
  try {
    await work()
    return true
  } catch (error) {
    if (error instanceof Error && error.name === 'AbortError') return false
    throw error
  }
}
