import { Worker } from 'node:worker_threads'

/** A point farther away lies in no town. */
const farthest = 30_000
const metresPerDegree = 111_320

/** Every town of more than a thousand people. @typedef {{ names: string[], countries: string[], places: Float32Array }} Towns */
/** @type {Promise<Towns> | undefined} */
let towns
/** @returns {Promise<Towns>} */
const readTowns = () =>
  new Promise((resolve, reject) =>
    new Worker(new URL('readTowns.mjs', import.meta.url)).once('message', resolve).once('error', reject),
  )

/** The town that a longitude and latitude lie in or near to. */
export async function townAt(/** @type {number} */ x, /** @type {number} */ y) {
  towns ??= readTowns()
  const { names, countries, places } = await towns
  const narrower = Math.cos((y * Math.PI) / 180)
  let nearest = -1
  let least = (farthest / metresPerDegree) ** 2
  for (let i = 0; i < places.length; i += 2) {
    const apart = Math.abs(/** @type {number} */ (places[i]) - x)
    const across = Math.min(apart, 360 - apart) * narrower
    const distance = across ** 2 + /** @type {number} */ (places[i + 1] - y) ** 2
    if (distance >= least) continue
    least = distance
    nearest = i / 2
  }
  return nearest < 0 ? undefined : { name: names[nearest] ?? '', country: countries[nearest] ?? '' }
}
