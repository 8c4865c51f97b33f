import { startFiles } from '@/bridge/engine'
import { ChosenModel } from '@/engine/sight/ChosenModel'
import { startSight } from '@/engine/sight/startSight'
import { files } from '@/platform/files/files'

startFiles()
const sight = startSight()

export type SightTools = typeof sightTools

const sightTools = {
  files,
  sight,
  finder: new ChosenModel(files, (own) => sight().checkFinder(own)),
  teller: new ChosenModel(files, (own) => sight().checkTeller(own)),
  async picture(base64: string): Promise<ImageBitmap> {
    return createImageBitmap(await (await fetch(`data:image/jpeg;base64,${base64}`)).blob())
  },
  plain(color: string): ImageBitmap {
    const canvas = new OffscreenCanvas(320, 240)
    const pen = canvas.getContext('2d')!
    pen.fillStyle = color
    pen.fillRect(0, 0, 320, 240)
    return canvas.transferToImageBitmap()
  },
}
Object.assign(window, { sightTools })
