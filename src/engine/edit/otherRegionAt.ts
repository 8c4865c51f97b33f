import type { DatasetRef } from '../data/types'
import { isRegion, type Region } from '../geometry/region'
import type { Touch } from '../view/types'
import type { Editor } from './Editor'
import { objectAt, type Touched } from './objectAt'

/** The region under a finger that is not the edited one; of one dataset alone, if that is given. */
export async function otherRegionAt(
  editor: Editor,
  touch: Touch,
  ref?: DatasetRef,
): Promise<(Touched & { geometry: Region }) | null> {
  const { subject } = editor
  const touched = await objectAt(
    editor.session,
    editor.pending,
    touch,
    ({ layer, feature }) =>
      feature.geometry !== null &&
      isRegion(feature.geometry) &&
      (!ref || layer.ref === ref) &&
      (feature.id !== subject?.feature.id || layer.ref !== subject.layer.ref),
  )
  return touched && { ...touched, geometry: touched.feature.geometry as Region }
}
