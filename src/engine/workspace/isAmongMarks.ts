/*
 * Compares two datasources, first by the names of their datasets and then mark by mark, paired by
 * id. What only the second one has doesn't count, and a first one without datasets passes.
 */
import type { Remote } from '@/platform/worker/channel'
import { allFeatures } from '../data/allFeatures'
import type { DataService } from '../data/types'
import { sameParts } from '../document/sameParts'

/** Whether all marks that came in a file are still among those of another one, exactly as they are there. */
export async function isAmongMarks(
  data: Remote<DataService>,
  came: string,
  present: string,
): Promise<boolean> {
  const opened: string[] = []
  const open = async (path: string) => {
    const { datasets } = await data.openDatasource(path, true)
    // Noted only once it is open, so that a failure on the second path still closes the first, and
    // nothing else.
    opened.push(path)
    return datasets
  }
  try {
    const names = (await open(came)).map(({ name }) => name)
    const there = (await open(present)).map(({ name }) => name)
    if (!names.every((name) => there.includes(name))) return false
    for (const dataset of names) {
      const marks = await allFeatures(data, { path: came, dataset })
      const ids = marks.map(({ id }) => id)
      const own = new Map(
        (await data.features({ path: present, dataset }, ids)).map((mark) => [mark.id, mark]),
      )
      // Compared by identity: only the very object from `own` counts as unchanged.
      if (!marks.every((mark) => sameParts(mark, own.get(mark.id)) === own.get(mark.id))) return false
    }
    return true
  } finally {
    for (const path of opened) await data.closeDatasource(path)
  }
}
