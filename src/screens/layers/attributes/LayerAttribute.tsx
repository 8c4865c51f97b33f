/*
 * Binds the attribute page to the current layer of the open map. It supplies a source that loads
 * sorted pages and finds the place of an object, and an action that shows the chosen object on the
 * map. The path is the page's key, so another layer gets a fresh page.
 */
import { OMap } from '@/bridge/EngineBridge'
import { MapToolbar } from '@/screens/map/MapToolbar'
import { useCurrentMapModule } from '@/screens/map/mapModule'
import { useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { LayerUtils } from '../LayerUtils'
import type { RowSource } from '../table/AttributeRows'
import type { Sort } from '../table/LayerAttributeTable'
import { AttributePage } from './AttributePage'
import { highlight, showOnMap } from './showOnMap'

/** The attribute tab of an open map: the table of its current layer. */
export function LayerAttribute({ type = GLOBAL.Type }: { type?: string }) {
  const title = useCurrentMapModule()?.chunk?.title
  // Another layer becomes the current one only on another page, and this one closes before.
  const layer = useStore(({ layers }) => layers.currentLayer)
  const { path = '' } = layer
  return (
    <AttributePage
      key={path}
      layer={layer}
      sourceFor={(sort) => layerRows(path, sort)}
      frame={{
        headerProps: { title, withoutBack: true, titleAtStart: true },
        bottomBar: <MapToolbar type={type} initIndex={2} />,
      }}
      relateAction={({ id }) =>
        showOnMap([{ layerPath: path, ids: [Number(id)], style: highlight() }], 'MAP_TOOL_ATTRIBUTE_RELATE')
      }
    />
  )
}

function layerRows(path: string, sort?: Sort): RowSource {
  // Sorting by flow downwards gives "flow DESC"; no sort gives an empty filter.
  const filter = sort ? `${quoted(sort.name)} ${sort.isDescending ? 'DESC' : 'ASC'}` : ''
  return {
    page: (table, page, size, mode) =>
      LayerUtils.getLayerAttribute(table, path, page, size, { filter }, mode),
    async placeOf(id) {
      // Asks for a page of one row that holds the object, in the same order as the table, so that
      // `startIndex` is its place there.
      const { data, startIndex } = await OMap.getLayerAttribute(path, 0, 1, { filter, pageWith: Number(id) })
      // The first cell must hold the wanted id; otherwise the object has no place.
      return Number(data[0]?.[0]?.value) === Number(id) ? startIndex : undefined
    },
  }
}

/**
 * Names of letters, digits and underscores that don't begin with a digit stay bare. Others are
 * quoted and inner quotes doubled: a"b becomes "a""b".
 */
const quoted = (name: string) =>
  /^[\p{L}_][\p{L}\p{N}_]*$/u.test(name) ? name : `"${name.replaceAll('"', '""')}"`
