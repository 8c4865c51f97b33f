/** The one way of a scene to text and back. */
import { isInside, resolvePath } from '@/platform/files/path'
import type { HouseLook, Mark, Route, SceneDocument, SceneLayer, Source, Stand, Tinted } from '../scene/types'
import { readVersioned, versioned } from './documentXml'
import {
  code,
  color,
  flag,
  type Kind,
  list,
  number,
  optional,
  readRecord,
  record,
  records,
  type Shape,
  text,
  textOrNumber,
  word,
  writeRecord,
} from './shape'
import { damaged, writeXml, type XmlElement } from './xml'

/** Files are named from the workspace's folder on, so that a copied scene finds them. */
export function sceneToXml(document: SceneDocument, folder: string, root = folder): string {
  // Folder names between root and folder: "/w" and "/w/scenes/a" give "scenes" and "a", thus two
  // steps up, and "/w/data/x" is written as "../../data/x". By default root is the folder itself,
  // and then any file outside it throws.
  const away = folder.slice(root.length).split('/').filter(Boolean)
  const relative = (path: string) => {
    if (isInside(path, folder)) return path.slice(folder.length + 1)
    if (!isInside(path, root)) throw new Error(`${path} doesn't belong to this scene`)
    return `${away.map(() => '../').join('')}${path.slice(root.length + 1)}`
  }
  // Paths are changed in a copy; the document in memory keeps its absolute ones.
  const layers = document.layers.map((layer) => ({ ...layer, source: mapFile(layer.source, relative) }))
  return writeXml(versioned(writeRecord({ ...document, layers }, documentShape, 'scene')))
}

/** Refuses files outside `root`. */
export function sceneFromXml(content: string, folder: string, root = folder): SceneDocument {
  const document = readRecord(readVersioned(content, 'scene'), documentShape)
  // The folder as seen from root, such as "/scenes/a", or empty when both are the same.
  const way = folder.slice(root.length)
  const absolute = (path: string) => {
    // Has to come before the joining below, which would turn an absolute path into one under the
    // folder.
    if (path.startsWith('/')) throw damaged('it names a file of another device')
    return resolvePath(root, `.${way}/${path}`)
  }
  const layers = document.layers.map((layer) => ({ ...layer, source: mapFile(layer.source, absolute) }))
  return { ...document, layers }
}

/** The file that a layer comes from, if it lies on the device. */
export function fileOf(source: Source): string | undefined {
  if ('data' in source) return source.data.path
  return 'path' in source ? source.path : undefined
}

/**
 * Changes the path of a dataset or a file; a source with a URL is returned as it is.
 */
export function mapFile(source: Source, change: (path: string) => string): Source {
  if ('data' in source) return { data: { ...source.data, path: change(source.data.path) } }
  return 'path' in source ? { path: change(source.path) } : source
}

const stand: Shape<Stand> = { x: number, y: number, z: number, heading: number, pitch: number }

/** In one attribute each: a source is of one kind alone. */
const source: Kind<Source> = {
  // A file or URL source has a single key, which becomes the attribute's name.
  write: (value, _, into) => {
    if ('data' in value) {
      into.attributes.data = value.data.path
      into.attributes.dataset = value.data.dataset
    } else Object.assign(into.attributes, value)
  },
  read: (_, { name, attributes: { data, dataset, path, url } }) => {
    if (data !== undefined && dataset !== undefined) return { data: { path: data, dataset } }
    if (path !== undefined) return { path }
    if (url !== undefined && /^https?:\/\//i.test(url)) return { url }
    throw damaged(`<${name}> has no source`)
  },
}

const houseLook: Shape<HouseLook> = { id: number, color: optional(color), hidden: optional(flag) }
const tinted: Shape<Tinted> = { tint: optional(color), opacity: optional(number) }
const common = { name: text, visible: flag, source }
/**
 * The keys are also the element names in the file. The type check at the end demands a shape for
 * each kind of SceneLayer, so a new kind doesn't compile until it is described here.
 */
const shapes = {
  terrain: common,
  image: common,
  regions: {
    ...common,
    ...{ selectable: flag, height: textOrNumber, color },
    ...{ floorHeight: optional(number), roofHeight: optional(textOrNumber), roof: optional(color) },
    objects: optional(records(houseLook, 'object')),
  },
  tiles: { ...common, ...tinted, selectable: flag },
  model: { ...common, ...tinted, selectable: flag, place: record(stand), scale: number },
} satisfies { [Kind in SceneLayer['kind']]: Shape<Omit<Extract<SceneLayer, { kind: Kind }>, 'kind'>> }

/**
 * The kind is taken out of the record because the element's name already tells it.
 */
const layers = list<SceneLayer>(
  ({ kind, ...layer }) => writeRecord(layer, shapes[kind] as Shape<typeof layer>, kind),
  readLayer,
)

function readLayer(element: XmlElement): SceneLayer {
  const kind = element.name as SceneLayer['kind']
  // Only own keys count: with "in", an element called "constructor" would pass as a kind.
  if (!Object.hasOwn(shapes, kind)) throw damaged(`<${kind}> is no kind of layer known to this version`)
  // The source is spread over these four attributes, so they are kept from the plain record and
  // read from the whole element below.
  const { data, dataset, path, url, ...others } = element.attributes
  const shape = shapes[kind] as Shape<Omit<SceneLayer, 'kind'>>
  const { source: _, ...plain } = shape
  return {
    kind,
    ...readRecord({ ...element, attributes: others }, plain),
    source: source.read('source', element),
  } as SceneLayer
}

const positions: Kind<Mark['positions']> = {
  // Two places become "1,2,3 4,5,6": commas inside a place, a space between places.
  write: (value, name, into) => {
    into.attributes[name] = value.map((place) => place.join(',')).join(' ')
  },
  read: (name, from) => {
    // A missing or empty attribute gives no places, and doubled spaces are skipped.
    const places = (from.attributes[name] ?? '').split(' ').filter(Boolean)
    return places.map((place) => {
      const numbers = place.split(',').map(Number)
      // "1,2" has too few numbers and "1,x,3" yields NaN; both are refused.
      if (numbers.length !== 3 || !numbers.every(Number.isFinite)) throw damaged(`"${place}" is no place`)
      return numbers as [number, number, number]
    })
  },
}

const mark: Shape<Mark> = { kind: word(['point', 'text', 'line', 'region']), text, positions }
const route: Shape<Route> = { name: text, stops: records({ ...stand, seconds: number }, 'stop') }

/**
 * Shapes are built while the module loads, so this one must stand below those that it uses. The
 * functions above read it only when called.
 */
const documentShape: Shape<SceneDocument> = {
  name: text,
  camera: record(stand),
  base: code([0, 1, 2]),
  isBaseHidden: optional(flag),
  layers,
  marks: records(mark, 'mark'),
  routes: records(route, 'route'),
}
