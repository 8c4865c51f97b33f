/*
 * Starts the file store and the sight engine and puts the tools for working with recognition
 * models on the window. Both model choosers belong to the same account and file store, and reach
 * the engine only when they check a model of the user's own. Small helpers turn encoded text or a
 * plain colour into pictures.
 */
import { startFiles } from '@/bridge/engine'
import { modelDownloads } from '@/constants/modelDownloads'
import { ChosenModel } from '@/engine/sight/ChosenModel'
import { startSight } from '@/engine/sight/startSight'
import { files } from '@/platform/files/files'
import { fetchModel, hasModel } from '@/screens/sight/fetchModel'
import { shown } from '@/utils/toast'

startFiles()
const sight = startSight()
const guest = { account: '/Quorvi/User/Customer' }

export type SightTools = typeof sightTools

const sightTools = {
  files,
  fetchModel,
  hasModel,
  modelDownloads,
  // Gives the texts of the messages shown at the moment of the call.
  said: () => shown.now().map(({ text }) => text),
  sight,
  finder: new ChosenModel('cameraModel', guest, files, (own) => sight().checkFinder(own)),
  teller: new ChosenModel('photoModel', guest, files, (own) => sight().checkTeller(own)),
  // Fetching a data URL lets the browser decode the base64 text into bytes.
  fileOf: async (base64: string): Promise<Blob> =>
    (await fetch(`data:application/octet-stream;base64,${base64}`)).blob(),
  async picture(base64: string): Promise<ImageBitmap> {
    return createImageBitmap(await sightTools.fileOf(base64))
  },
  plain(color: string): ImageBitmap {
    const canvas = new OffscreenCanvas(320, 240)
    const pen = canvas.getContext('2d')!
    pen.fillStyle = color
    pen.fillRect(0, 0, 320, 240)
    // Hands the drawn pixels over to the bitmap, so each call uses a canvas of its own.
    return canvas.transferToImageBitmap()
  },
}
Object.assign(window, { sightTools })
