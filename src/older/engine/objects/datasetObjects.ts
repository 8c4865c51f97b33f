/*
 * Answers questions about datasets, their fields and records, and coordinate systems, all of them
 * known to callers by id. An id leads to a path and a name, and with these the data service is
 * asked anew, so little is remembered here. A network's nodes are a special case: they carry the
 * network's name in edges, and take their lock and coordinate system from it. Changes to a
 * dataset's name, fields or values by its own id first pass through own, which turns nodes away. A
 * record set is a RecordWalk with a present record, and its methods move that or read from it.
 */
import { type DatasetKind, DatasetType } from '@/engine/codes/DatasetType'
import { PrjCoordSysType } from '@/engine/codes/PrjCoordSysType'
import { DataError } from '@/engine/data/DataError'
import type { DataService, Value } from '@/engine/data/types'
import { isGeographic, isPlaced, transformer, unknownSystem, wgs84 } from '@/engine/geometry/crs'
import { Systems } from '@/engine/geometry/systems/Systems'
import type { CoordinateSystem } from '@/engine/geometry/types'
import { nodesOf } from '@/engine/roads/networkNodes'
import { type NewField, newField } from '@/engine/services/attributes'
import { type FieldEntry, fieldEntry } from '@/engine/services/ODatasource'
import { changeField, removeField } from '@/engine/workspace/changeField'
import type { FileService } from '@/platform/files/files'
import type { Remote } from '@/platform/worker/channel'
import type { HeldDataset, HeldObjects } from './HeldObjects'
import { type DatasetQuery, queryDataset } from './queryDataset'
import { RecordWalk } from './RecordWalk'
import type { Readable } from './readableDatasets'
import type { Services } from './Services'

/** Whether nobody may write into a dataset; the nodes of a network are locked with it. */
export async function isLocked(
  data: Remote<DataService>,
  { path, dataset, edges }: HeldDataset,
): Promise<boolean> {
  // Nodes are looked up under the name of their network. A dataset that says nothing about
  // readOnly counts as writable.
  return (await data.dataset({ path, dataset: edges ?? dataset })).readOnly === true
}

/** Datasets, their records and their coordinate systems. */
export function createDatasetObjects(
  held: HeldObjects,
  services: Services,
  files: FileService,
  readable: Readable,
) {
  const { session } = held
  const { data } = session

  /** The nodes of a network are there before anybody has asked to see them. */
  const typeOf = async (dataset: HeldDataset): Promise<DatasetKind> =>
    dataset.edges ? DatasetType.POINT : (await data.dataset(dataset)).type
  // A failure of the data service reads as "not there" instead of rejecting. Nodes count as there
  // as long as their id is held, since typeOf answers for them without asking.
  const isThere = async (id: string): Promise<boolean> =>
    held.datasets.has(id) &&
    typeOf(held.datasets.of(id)).then(
      () => true,
      () => false,
    )
  // For operations that change a dataset by itself. Nodes follow their network, so they are
  // refused here; whether the dataset is locked is not looked at.
  const own = (id: string): HeldDataset => {
    const dataset = held.datasets.of(id)
    if (dataset.edges) throw new DataError('ReadOnly', `${dataset.dataset} belongs to ${dataset.edges}`)
    return dataset
  }
  // To be called once the write has succeeded, so that whoever listens reads the new state.
  const changed = ({ path, dataset }: HeldDataset) => session.dataChanged(path, dataset)

  // Renames the stored dataset first and the held ids after it, so a refused name leaves the ids
  // as they were. A network takes its nodes along.
  const rename = async (id: string, name: string): Promise<void> => {
    const { path, dataset } = own(id)
    const datasourceName = held.aliasOf(path)
    // Both this and the type are asked for by the old name, so they have to come before the
    // renaming. There may be no stored nodes yet.
    const nodes = (await data.datasource(path)).datasets.find((each) => each.name === nodesOf(dataset))
    const isNetwork = (await data.dataset({ path, dataset })).type === DatasetType.Network
    await services.OMap.modifyDatasetName({ datasourceName, datasetName: dataset, newDatasetName: name })
    held.renamed(id, { dataset: name })
    if (!isNetwork) return
    // Done even if no nodes are stored, because getChildDataset may already have given out an id
    // for them. That id has to follow the network's new name.
    const heldNodes = held.dataset({ path, dataset: nodesOf(dataset), edges: dataset })
    held.renamed(heldNodes, { dataset: nodesOf(name), edges: name })
    if (nodes)
      await services.OMap.modifyDatasetName({
        ...{ datasourceName, datasetName: nodes.name },
        newDatasetName: nodesOf(name),
      })
  }

  /** Writes into fields by their names, whatever the case of their letters. */
  const write = async (dataset: HeldDataset, id: number, given: Record<string, Value>) => {
    // An unknown name throws before anything is written, so a call with one wrong name changes no
    // values at all.
    const fields = await data.fields(dataset)
    const named = Object.entries(given).map(([name, value]) => {
      const field = fields.find((each) => each.name.toLowerCase() === name.toLowerCase())
      if (!field) throw new DataError('NotFound', `${dataset.dataset} has no field "${name}"`)
      // The field's own spelling goes to the data service. If "name" and "NAME" are both given for
      // the field Name, they fall together and the later value counts.
      return [field.name, value]
    })
    await data.setValues(dataset, id, Object.fromEntries(named))
    changed(dataset)
    // The same yes under three names. A failed write rejects and never gets here.
    return { result: true, editResult: true, updateResult: true }
  }

  // Placed geographic systems all answer with the one code for longitude and latitude, whatever
  // code they have themselves. Others give their own code, or 0 if they have none.
  const codeOf = (crs: CoordinateSystem): number => {
    if (isPlaced(crs) && isGeographic(crs)) return PrjCoordSysType.PCS_EARTH_LONGITUDE_LATITUDE
    return crs.code ?? 0
  }
  // The code for longitude and latitude leads straight to wgs84, without opening the list of
  // systems.
  const systemOf = async (code: number): Promise<CoordinateSystem> => {
    if (code === PrjCoordSysType.PCS_EARTH_LONGITUDE_LATITUDE) return wgs84
    const listed = (await Systems.open()).ofCode(code)
    if (!listed) throw new DataError('NotFound', `There is no coordinate system ${code}`)
    return { name: listed.name, code, definition: listed.definition }
  }

  return {
    JSDataset: {
      toDatasetVector: async (id: string) => {
        const type = await typeOf(held.datasets.of(id))
        // Relies on the order of the codes: everything from IMAGE to MBImage, both included, is
        // turned away. The others keep their id, as a vector dataset is held in the same table.
        if (type >= DatasetType.IMAGE && type <= DatasetType.MBImage)
          throw new DataError('WrongKind', `${held.datasets.of(id).dataset} holds no objects`)
        return { datasetVectorId: id }
      },
      getPrjCoordSys: async (id: string) => {
        const { path, dataset, edges } = held.datasets.of(id)
        const { crs } = await data.dataset({ path, dataset: edges ?? dataset })
        // What is held is an entry of its own. Giving it another type with setType writes nothing
        // to the dataset.
        return { prjCoordSysId: held.systems.hold({ crs }) }
      },
      openDataset: async (id: string) => ({ opened: await isThere(id) }),
      isopen: async (id: string) => ({ opened: await isThere(id) }),
      /** Datasets are open as long as their datasource is. */
      close: async (id: string) => void held.datasets.of(id),
      isReadOnly: async (id: string) => isLocked(data, held.datasets.of(id)),
      /** The nodes of a network go with it. */
      async setReadOnly(id: string, wanted: boolean) {
        const { path, dataset, edges } = held.datasets.of(id)
        await data.setReadOnly({ path, dataset: edges ?? dataset }, wanted)
      },
      DSgetName: async (id: string) => ({ name: held.datasets.of(id).dataset }),
      setName: rename,
      getType: async (id: string) => ({ type: await typeOf(held.datasets.of(id)) }),
      getDatasource: async (id: string) => ({ datasourceId: held.datasource(held.datasets.of(id).path) }),
      getEncodeType: async (id: string) => {
        // Asked just so that a dataset which is gone leads to an error; the answer is the same for
        // all.
        await typeOf(held.datasets.of(id))
        return { type: 0 }
      },
    },

    JSDatasetVector: {
      getName: async (id: string) => held.datasets.of(id).dataset,
      getType: async (id: string) => typeOf(held.datasets.of(id)),
      async getChildDataset(id: string) {
        const { path, dataset, edges } = held.datasets.of(id)
        // Nodes have no child themselves, and datasets other than networks have none either. The
        // id is given out whether or not the nodes are stored yet, with edges as the mark that
        // they belong to a network.
        if (edges || (await typeOf({ path, dataset })) !== DatasetType.Network) return null
        return { datasetVectorId: held.dataset({ path, dataset: nodesOf(dataset), edges: dataset }) }
      },
      // Each call starts a walk of its own, so two record sets of one dataset don't move each
      // other. The last two parameters are accepted without effect.
      getRecordset: async (id: string, _isEmpty = false, _cursorType = 0) => ({
        recordsetId: held.recordsets.hold(new RecordWalk(data, await readable(id))),
      }),
      // Each field is told twice, flat and once more under fieldInfo, so callers can read either
      // form.
      getFieldInfos: async (id: string): Promise<(FieldEntry & { fieldInfo: FieldEntry })[]> =>
        (await data.fields(await readable(id))).map((field) => ({
          ...fieldEntry(field),
          fieldInfo: fieldEntry(field),
        })),
      async addFieldInfo(id: string, field: NewField) {
        const dataset = own(id)
        await data.addField(dataset, newField(field))
        changed(dataset)
        return true
      },
      /** Name, alias and whether objects need a value; a field keeps its type. */
      async changeFieldInfo(id: string, name: string, field: NewField) {
        // The type within the given field is dropped here. The parameter name finds the field,
        // while field.name is what it is to be called.
        const { caption, required } = newField(field)
        await changeField(session, files, own(id), name, { name: field.name, caption, required })
        return true
      },
      async removeFieldInfo(id: string, name: string) {
        await removeField(session, files, own(id), name)
        return true
      },
      /** The found objects as a feature collection, in the dataset's own numbers. */
      async query(id: string, given: string | DatasetQuery = {}) {
        const dataset = await readable(id)
        // A string is the id of settings held earlier, for instance by JSQueryParameter; an object
        // is used as it stands.
        const asked: DatasetQuery = typeof given === 'string' ? held.settings.of(given) : given
        const { resultFields, hasGeometry = true } = asked
        // Without resultFields everything is kept. With ["name"] the field Name stays and OvID
        // goes, as it is filtered like the others; an empty list leaves no properties.
        const isWanted = (name: string) =>
          !resultFields || resultFields.some((each) => each.toLowerCase() === name.toLowerCase())
        const features = (await queryDataset(data, dataset, asked, held.mapSystem)).map((feature) => ({
          type: 'Feature' as const,
          id: feature.id,
          geometry: hasGeometry ? feature.geometry : null,
          properties: Object.fromEntries(
            Object.entries({ OvID: feature.id, ...feature.values }).filter(([name]) => isWanted(name)),
          ) as Record<string, Value>,
        }))
        return { geo: { type: 'FeatureCollection' as const, features } }
      },
      /** Of the object at a place in the dataset, from 0. */
      async setFieldValuesByNames(id: string, values: Record<string, Value>, place = 0) {
        const dataset = own(id)
        // With one record to a page, the page number is the place: page 3 of size 1 holds just the
        // record at place 3.
        const { rows } = await data.records(dataset, { page: place, size: 1 })
        if (!rows[0]) throw new DataError('NotFound', `${dataset.dataset} has no object at ${place}`)
        // The first column of a row is the object's id, which write needs instead of the place.
        return write(dataset, Number(rows[0][0]), values)
      },
    },

    JSDatasetVectorInfo: {
      // Notes down name and type for later use; no dataset is made by this.
      createObjByNameType: async (name: string, type: DatasetKind) => ({
        datasetVectorInfoId: held.settings.hold({ name, type }),
      }),
    },

    JSRecordset: {
      moveFirst: async (id: string) => held.recordsets.of(id).move('first'),
      moveNext: async (id: string) => held.recordsets.of(id).move('next'),
      moveLast: async (id: string) => held.recordsets.of(id).move('last'),
      isEOF: async (id: string) => held.recordsets.of(id).isBeyond(),
      getFieldInfo: async (id: string) => held.recordsets.of(id).fields(),
      /** Its first entry holds the present record by field names in capitals. */
      getFieldInfosArray: async (id: string): Promise<Record<string, Value>[]> => {
        const fields = await held.recordsets.of(id).fields()
        // Without a present record the list is empty, so callers have to check before they read
        // the first entry. A record with Name "Oak" gives [{ NAME: "Oak" }].
        if (!fields) return []
        return [Object.fromEntries(fields.map(({ name, value }) => [name.toUpperCase(), value]))]
      },
      async getGeometry(id: string) {
        const walk = held.recordsets.of(id)
        const feature = await walk.feature()
        if (!feature) return null
        const { crs } = await data.dataset(walk.ref)
        // The shape keeps the record's id and gets the coordinate system of its dataset, without
        // which its numbers couldn't be laid into another map.
        return { geometryId: held.shapes.hold({ ...feature, crs }) }
      },
      getDataset: async (id: string) => ({ datasetId: held.dataset(held.recordsets.of(id).ref) }),
      async setFieldValuesByNames(id: string, values: Record<string, Value>) {
        const walk = held.recordsets.of(id)
        // The first field of a record carries its id, so the order in which the walk lists fields
        // matters here.
        const [key] = (await walk.fields()) ?? []
        if (!key) throw new DataError('NotFound', 'There is no record here')
        const answer = await write(walk.ref, Number(key.value), values)
        // Comes after the write, since the walk may still hold the old values. If the write fails,
        // the walk stays as it was.
        walk.forget()
        return answer
      },
      // The test compares ids, so just this one record set is dropped.
      dispose: async (id: string) => held.recordsets.letGo((_, each) => each === id),
    },

    JSPrjCoordSys: {
      // Stands for an unknown system until setType gives it another.
      createObj: async () => held.systems.hold({ crs: unknownSystem }),
      createObjWithType: async (code: number) => held.systems.hold({ crs: await systemOf(code) }),
      getType: async (id: string) => codeOf(held.systems.of(id).crs),
      async setType(id: string, code: number) {
        // The entry is changed in place, so everyone who holds this id sees the new system. An
        // unknown code throws first and leaves the old one.
        held.systems.of(id).crs = await systemOf(code)
      },
    },

    JSCoordSysTranslator: {
      /** Where a position can't be taken there, it stays as it is. */
      async convertByPoint2Ds(points: { x: number; y: number }[], from: string, to: string) {
        // One transformer serves all points. It can be missing altogether or fail for a single
        // point, so a result may hold converted and unconverted positions side by side; their
        // order and number stay the same.
        const way = transformer(held.systems.of(from).crs, held.systems.of(to).crs)
        return points.map(({ x, y }) => {
          const [east, north] = way?.([x, y]) ?? [x, y]
          return { x: east, y: north }
        })
      },
    },
  }
}
