import { isRegion, type Region } from '../geometry/region'
import type { Touch } from '../view/types'
import type { Editor } from './Editor'
import { objectAt, type Touched } from './objectAt'

/** The region under a finger that is not the edited one. */
export async function otherRegionAt(
  editor: Editor,
  touch: Touch,
): Promise<(Touched & { geometry: Region }) | null> {
  const { subject } = editor
  const touched = await objectAt(
    editor.session,
    editor.pending,
    touch,
    ({ layer, feature }) =>
      feature.geometry !== null &&
      isRegion(feature.geometry) &&
      (feature.id !== subject?.feature.id || layer.ref !== subject.layer.ref),
  )
  return touched && { ...touched, geometry: touched.feature.geometry as Region }
}
