import { Refusal } from './answers.mjs'
import { langOf, languageOf } from './language.mjs'
import { townAt } from './towns/townAt.mjs'

/** @typedef {import('./service.mjs').Call} Call */

/** What the application asks about points, places and ways when the device itself knows nothing. */
export const lookUps = {
  /** The town at a point. @param {unknown} _ @param {Call} call */
  async address(_, { request, query }) {
    const { x, y } = pointOf(query.get('location'))
    const town = await townAt(x, y)
    if (!town) return { formatedAddress: '' }
    const country = new Intl.DisplayNames(langOf(languageOf(request)), { type: 'region' }).of(town.country)
    return { formatedAddress: `${town.name}, ${country}` }
  },

  /** Places and roads stay inside of the files that a team shares, so nothing is found. */
  places: () => ({ poiInfos: [] }),
  ways: () => [],
}

function pointOf(/** @type {string | null} */ text) {
  try {
    const { x, y } = JSON.parse(text ?? '')
    if (Math.abs(x) <= 180 && Math.abs(y) <= 90) return { x: Number(x), y: Number(y) }
  } catch {}
  throw new Refusal(400, 'This is no longitude and latitude')
}
