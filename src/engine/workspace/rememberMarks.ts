import type { FileService } from '@/platform/files/files'
import { isInside } from '@/platform/files/path'
import type { DatasetRef } from '../data/types'
import { withLayerAt } from '../document/layerOrder'
import { layersShowing } from '../document/layersShowing'
import { withLayerShown } from '../document/layerTree'
import type { MapDocument } from '../document/types'
import type { Session } from '../session'
import { accountOf, changeSavedMap } from './savedMap'

/**
 * Marks lie on every map and are no change of it, so nobody is asked to save one for them. But the file of the map that they
 * are made on knows of them from then on: they go along when it is handed over.
 */
export async function rememberMarks(session: Session, files: FileService, ref: DatasetRef): Promise<void> {
  const { account, document, mapPath } = session
  if (!document || accountOf(mapPath) !== account || !isInside(ref.path, `${account}/Data/Label`)) return
  const link = document.datasources.find(({ server }) => server === ref.path)
  const layer = layersShowing(document, ref)[0]?.layer
  if (!link || !layer) return
  const withMarks = (saved: MapDocument): MapDocument => {
    const [there] = layersShowing(saved, ref)
    // Whoever hides them later, and saves that, finds them hidden.
    if (there) return layer.visible ? withLayerShown(saved, there.path) : saved
    const others = saved.datasources.filter(({ alias }) => alias !== link.alias)
    return { ...saved, datasources: [...others, link], layers: withLayerAt(saved.layers, layer) }
  }
  await changeSavedMap(files, mapPath, withMarks).catch((error) =>
    console.warn(`The saved map doesn't know of its marks: ${error}`),
  )
}
