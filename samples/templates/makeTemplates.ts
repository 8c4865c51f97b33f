/*
 * Writes three files for each survey into a folder of its own: an empty datasource, a template of
 * what can be collected, and a workspace that shows the one and names the other. All three are
 * derived from the same list of kinds, and the name of a kind is what ties dataset, layer and
 * template entry together. The datasource is first built in memory, closed, and only then copied
 * to disk.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { type DatasetKind, DatasetType } from '@/engine/codes/DatasetType'
import { EngineType } from '@/engine/codes/EngineType'
import { FieldType } from '@/engine/codes/FieldType'
import { DataFiles } from '@/engine/data/DataFiles'
import { plainField } from '@/engine/data/plainField'
import type { DataHandle } from '@/engine/data/storage/DataHandle'
import { memoryStore } from '@/engine/data/storage/memoryStore'
import { newLayer, newTileLayer } from '@/engine/document/newLayer'
import { newMap } from '@/engine/document/newMap'
import type { MapDocument, VectorLayer } from '@/engine/document/types'
import { writeXml, type XmlElement } from '@/engine/document/xml'
import { wgs84 } from '@/engine/geometry/crs'
import { workspaceToXml } from '@/engine/workspace/workspaceFile'
import { type Kind, surveys } from './surveys'

/**
 * A Record over the type of Kind, so a new type there does not compile until it has a dataset type
 * here.
 */
const types: Record<Kind['type'], DatasetKind> = {
  Point: DatasetType.POINT,
  Line: DatasetType.LINE,
  Region: DatasetType.REGION,
}
/**
 * The tile layer finds this datasource by its alias, so both take it from here.
 */
const streets = { alias: 'OpenStreetMaps', server: '', engineType: EngineType.OpenStreetMaps }

/** Writes a workspace, its empty data and its kinds for each survey. */
export async function makeTemplates(folder: string): Promise<void> {
  for (const [name, kinds] of Object.entries(surveys)) {
    // The path within the memory store. The workspace gets the same path as the server of its
    // datasource.
    const path = `/${name}.pqb`
    // The store keeps its files in this map, which is how the finished bytes are reached once the
    // datasource is closed.
    const files = new Map<string, DataHandle>()
    const data = new DataFiles(memoryStore(files))
    await data.createDatasource(path)
    await data.openDatasource(path)
    for (const { name: dataset, type, fields } of kinds)
      await data.createDataset(path, {
        ...{ name: dataset, type: types[type], crs: wgs84 },
        fields: Object.entries(fields).map(([field, kind]) => plainField(field, FieldType[kind])),
      })
    // Must come before the bytes are read below, so that the copy is of a finished file.
    await data.closeDatasource(path)

    const own = join(folder, name)
    mkdirSync(own, { recursive: true })
    const file = files.get(path)!
    const content = new Uint8Array(file.getSize())
    file.read(content, { at: 0 })
    writeFileSync(`${own}/${name}.pqb`, content)
    writeFileSync(`${own}/${name}.xml`, writeXml(kindsOf(name, kinds)))
    // The workspace refers to the template by its bare file name, as both lie in the same folder.
    const document = mapOf(name, path, kinds)
    writeFileSync(
      `${own}/${name}.ovwu`,
      workspaceToXml({ maps: [{ document, template: `${name}.xml` }], scenes: [] }, ''),
    )
  }
}

function mapOf(name: string, path: string, kinds: readonly Kind[]): MapDocument {
  const empty = newMap(name)
  const layers = kinds.map(({ name: dataset, type, color, symbol }) => {
    const layer = newLayer(empty, name, { name: dataset, type: types[type] }) as VectorLayer
    const { marker, line, fill } = layer.style
    // The colour goes to marker, line and fill alike, so the type of the kind need not be asked
    // here. Whatever else the usual style holds is kept.
    const style = {
      ...layer.style,
      marker: { ...marker, color, symbol: symbol ?? 0, size: 4.5 },
      line: { ...line, color, width: 0.6 },
      fill: { ...fill, color },
    }
    return { ...layer, caption: dataset, style }
  })
  // The tiles come last and so lie beneath the kinds.
  return {
    ...empty,
    layers: [...layers, newTileLayer(empty, streets.alias, 'Standard')],
    datasources: [{ alias: name, server: path, engineType: EngineType.PQB }, streets],
  }
}

const element = (name: string, attributes: Record<string, string>, children: XmlElement[] = []) => ({
  name,
  attributes,
  children,
})

/**
 * Codes follow the order of the kinds: the first becomes 0101, the second 0102, under the group's
 * 0100. Putting a kind in between shifts the codes of those after it.
 */
function kindsOf(name: string, kinds: readonly Kind[]): XmlElement {
  const features = kinds.map((kind, place) =>
    element(
      'feature',
      {
        code: String(101 + place).padStart(4, '0'),
        name: kind.name,
        type: kind.type,
        datasourceAlias: name,
        datasetName: kind.name,
      },
      [
        element(
          'fields',
          {},
          Object.keys(kind.fields).map((field) =>
            element('field', {
              name: field,
              caption: field,
              value: '',
              DataType: 'Default',
              KeyField: 'True',
            }),
          ),
        ),
      ],
    ),
  )
  // What is collected with is the list of the first group.
  const group = element('feature', { code: '0100', name, type: 'Unknown' }, [
    element('fields', {}),
    ...features,
  ])
  // One template holds one group, and the group holds an entry for each kind, next to an empty
  // list of fields of its own.
  const template = element('template', { name }, [group])
  return element('featureSymbol', { xmlns: 'urn:quorvi:collection-template' }, [template])
}
