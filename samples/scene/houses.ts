/*
 * Sorts the plan's buildings by use into five groups, writes each group as a region dataset of its
 * own and answers a scene layer for each. Every house passes through `withRoof` on the way, which
 * turns the outline and the height into a roof height in metres. The datasets share one list of
 * fields, and the layers refer to two of those fields by name. The caller has to create and open
 * the datasource first, as `makeScene` does.
 */
import { DatasetType } from '@/engine/codes/DatasetType'
import { FieldType } from '@/engine/codes/FieldType'
import type { DataFiles } from '@/engine/data/DataFiles'
import { plainField } from '@/engine/data/plainField'
import { wgs84 } from '@/engine/geometry/crs'
import type { Position } from '@/engine/geometry/types'
import type { SceneLayer } from '@/engine/scene/types'
import { linesOf } from './orders'
import type { Plan, Shape } from './plan'

/** Houses by what they are for, with the colours of their walls and roofs. */
const kinds = {
  Houses: { of: ['house', 'farm'], color: '#efe6d3', roof: '#b4694c' },
  Flats: { of: ['flats'], color: '#e6d3b3', roof: '#a65f48' },
  'Shops and offices': { of: ['shop', 'office'], color: '#dcc3a0', roof: '#97604c' },
  'Works and barns': {
    of: ['warehouse', 'workshop', 'barn', 'mill'],
    color: '#cfcac0',
    roof: '#8f9499',
  },
  'Public buildings': { of: [] as string[], color: '#f2e3c4', roof: '#6f7f86' },
}

const fields = [
  ...(['name', 'use', 'street'] as const).map((name) => plainField(name, FieldType.TEXT)),
  ...(['number', 'floors', 'year', 'residents'] as const).map((name) => plainField(name, FieldType.INT32)),
  ...(['height', 'roof'] as const).map((name) => plainField(name, FieldType.DOUBLE)),
]

/** Puts the houses into a datasource, and answers the layers that show them. */
export async function addHouses(data: DataFiles, path: string, plan: Plan): Promise<SceneLayer[]> {
  const houses = plan.read('buildings')
  // The group with an empty list takes whatever no other group names, so every building lands in
  // exactly one dataset. That holds as long as no use stands in two lists.
  const known = Object.values(kinds).flatMap(({ of }) => of)
  const layers: SceneLayer[] = []
  for (const [name, { of, ...colors }] of Object.entries(kinds)) {
    const own = houses.filter(({ values }) =>
      of.length ? of.includes(String(values.use)) : !known.includes(String(values.use)),
    )
    const features = own.map((house) => withRoof(house, plan))
    await data.createDataset(path, { name, type: DatasetType.REGION, crs: wgs84, fields }, features)
    await data.featuresIn({ path, dataset: name }, { left: 0, right: 0, bottom: 0, top: 0 }, wgs84, 1)
    const source = { data: { path, dataset: name } }
    // `height` and `roof` in quotes are names of fields and change together with the list above.
    // The `roof` that comes in with `colors` is a colour, not a height.
    layers.push({
      ...{ kind: 'regions', name, visible: true, selectable: true, source },
      ...{ height: 'height', roofHeight: 'roof', ...colors },
    })
  }
  return layers
}

/** Roofs rise by three metres in four, but never take more than half of a house. */
function withRoof({ geometry, values }: Shape, { toMetres }: Plan): Shape {
  // Keeps the listed fields alone. A missing value becomes null, while a 0 stays 0.
  const kept = Object.fromEntries(fields.map(({ name }) => [name, values[name] ?? null]))
  const ring = linesOf(geometry)[0]!.map(toMetres)
  const height = Number(values.height)
  // The text in `roof` gives way to a number here. A gable house 6 m high and 8 m wide gets
  // min(2.88, 3.04), rounded to 2.9; other roofs get 0.
  const roof = values.roof === 'gable' ? Math.min(height * 0.48, widthOf(ring) * 0.38) : 0
  return { geometry, values: { ...kept, roof: Math.round(roof * 10) / 10 } }
}

/** Of the narrowest strip that holds a ring. */
function widthOf(ring: Position[]): number {
  // A narrowest strip lies along one of the sides, so each side is tried: the corners are measured
  // square to it, and their spread is the width. A rectangle of 10 by 8 gives 8, 10, 8, 10, and so
  // 8.
  const widths = ring.slice(1).flatMap((to, n) => {
    const from = ring[n]!
    const length = Math.hypot(to[0]! - from[0]!, to[1]! - from[1]!)
    // A side without length would divide by zero, and the NaN would spoil the minimum.
    if (length < 0.01) return []
    const places = ring.map(([x, y]) => ((to[0]! - from[0]!) * y! - (to[1]! - from[1]!) * x!) / length)
    return Math.max(...places) - Math.min(...places)
  })
  return Math.min(...widths)
}
