/** Looks at pictures beside the application's thread. */
import { serve } from '@/platform/worker/channel'
import type { Box } from './Box'
import bodyModel from './models/body.tflite?url'
import thingsModel from './models/things.tflite?url'
import { type Model, openModel, type Shape } from './openModel'
import { readBody } from './readBody'
import { type Pose, readGesture } from './readGesture'
import { bestThree, findsThings, type Likely, readBoxes, readClasses, tellsClasses } from './readOwnModel'
import { readThings } from './readThings'

/** A model of the user's own. */
export interface OwnModel {
  path: string
  file: Blob
}

export type Sight = typeof sight

const opened = new Map<string, Promise<Model>>()

/** Every model is opened once; one that failed is tried anew. */
function modelAt(address: string, content: () => Promise<Blob>): Promise<Model> {
  const known = opened.get(address)
  if (known) return known
  const opening = content().then(async (file) => openModel(new Uint8Array(await file.arrayBuffer())))
  opened.set(address, opening)
  opening.catch(() => opened.delete(address))
  return opening
}

const builtIn = (address: string) =>
  modelAt(address, async () => {
    const answer = await fetch(address)
    if (!answer.ok) throw new Error(`${address} answers ${answer.status}`)
    return answer.blob()
  })

async function ownModel({ path, file }: OwnModel, fits: (outputs: Model['outputs']) => boolean) {
  const model = await modelAt(`${path} ${file.size}`, async () => file)
  if (!fits(model.outputs)) throw new Error(`${path} answers something else`)
  return model
}

/** Below this, the built-in model takes walls and meadows for things. */
const recognised = 0.25

/** Most models of the user's own that take broken numbers want them around zero. */
const aroundZero = [-1, 1] as const

const sight = {
  /** Refuses a model that doesn't load or tells something else. */
  async checkFinder(own: OwnModel): Promise<void> {
    await ownModel(own, findsThings)
  },
  async checkTeller(own: OwnModel): Promise<void> {
    await ownModel(own, tellsClasses)
  },

  async things(picture: ImageBitmap, own?: OwnModel): Promise<Box[]> {
    const model = own ? await ownModel(own, findsThings) : await builtIn(thingsModel)
    const answers = await model.look(picture, own && aroundZero)
    const found = own ? readBoxes(model.outputs, answers) : readThings(answers)
    return found.map((box) => inPicture(box, model.filled(picture)))
  },

  /** What the picture shows, the likeliest first. Nothing when the built-in model is sure of nothing. */
  async classes(picture: ImageBitmap, own?: OwnModel, isQuantised = false): Promise<Likely[]> {
    if (own) {
      const model = await ownModel(own, tellsClasses)
      return readClasses(await model.look(picture, isQuantised ? undefined : aroundZero))
    }
    const found = readThings(await (await builtIn(thingsModel)).look(picture), { least: 0.05, overlap: 1 })
    const surest = new Map<number, number>()
    for (const { label, score } of found) surest.set(label, Math.max(score, surest.get(label) ?? 0))
    const likely = bestThree(Array.from(surest, ([label, score]) => ({ label, score })))
    return likely[0] && likely[0].score >= recognised ? likely : []
  },

  pose: async (picture: ImageBitmap): Promise<Pose | undefined> =>
    readGesture(readBody(await (await builtIn(bodyModel)).look(picture))),
}

/** The model saw the picture in the middle of its input. */
function inPicture(box: Box, { width, height }: Shape): Box {
  const across = (at: number) => Math.min(1, Math.max(0, (at - 0.5) / width + 0.5))
  const down = (at: number) => Math.min(1, Math.max(0, (at - 0.5) / height + 0.5))
  return {
    ...box,
    ...{ left: across(box.left), right: across(box.right), top: down(box.top), bottom: down(box.bottom) },
  }
}

serve(self as never, { sight })
