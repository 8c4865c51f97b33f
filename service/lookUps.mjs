import { Refusal } from './answers.mjs'
import { langOf, languageOf } from './language.mjs'
import { townAt } from './towns/townAt.mjs'

/** @typedef {import('./service.mjs').Call} Call */

const mostPlaces = 50

/**
 * What the application asks about points, places and ways when the device itself knows nothing. Places and ways come out of
 * the data that the team shares with everybody.
 * @param {ReturnType<typeof import('./sharedData/createSharedDataSearch.mjs').createSharedDataSearch>} search
 * @param {() => import('./sharedData/unpackData').SharedArchive[]} archives
 */
export const lookUpDesk = (search, archives) => ({
  /**
   * No streets are known here, and a town alone is no address: both ends of a way may lie in it. Whoever only wants to know
   * roughly where somebody is finds it beside. @param {unknown} _ @param {Call} call
   */
  async address(_, { request, query }) {
    const { x, y } = pointOf(query.get('location'))
    const town = await townAt(x, y)
    if (!town) return { formatedAddress: '' }
    const country = new Intl.DisplayNames(langOf(languageOf(request)), { type: 'region' }).of(town.country)
    return { formatedAddress: '', town: `${town.name}, ${country}` }
  },

  /** Without a location they may be anywhere. @param {unknown} _ @param {Call} call */
  async places(_, { query }) {
    const location = query.get('location')
    const { x, y } = location ? pointOf(location) : { x: 0, y: 0 }
    const radius = (location && Number(query.get('radius'))) || undefined
    const text = query.get('keyWords') ?? ''
    return {
      poiInfos: await search.findPlaces(archives(), { text, near: [x, y], radius, limit: mostPlaces }),
    }
  },

  /** @param {unknown} _ @param {Call} call */
  async ways(_, { query }) {
    const wanted = query.get('pathAnalystParameters') ?? ''
    const [from, to] = ['startPoint', 'endPoint'].map((end) =>
      pointOf(new RegExp(`${end}:(\\{[^}]*\\})`).exec(wanted)?.[1] ?? ''),
    )
    const way = from && to && (await search.findWay(archives(), [from.x, from.y], [to.x, to.y]))
    if (!way) return []
    return [
      {
        pathInfos: way.steps.map(({ road, length, turn }) => ({
          routeName: road,
          roadLength: length,
          turnType: turn,
        })),
        pathLength: way.length,
        pathPoints: way.steps.flatMap(({ positions }) => positions.map(([x, y]) => ({ x, y }))),
      },
    ]
  },
})

function pointOf(/** @type {string | null} */ text) {
  try {
    const { x, y } = JSON.parse(text ?? '')
    if (Math.abs(x) <= 180 && Math.abs(y) <= 90) return { x: Number(x), y: Number(y) }
  } catch {}
  throw new Refusal(400, 'This is no longitude and latitude')
}
