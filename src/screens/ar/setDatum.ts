import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Coordinate } from '../navigation/CoordinateInputView'

/** Lets the user say where the device stands, beginning with `point`. */
export function setDatum(point: Coordinate | undefined, fix: (point: Coordinate) => void): void {
  NavigationService.navigate('CollectSceneFormSet', {
    point,
    fixedPositions(next) {
      NavigationService.goBack('CollectSceneFormSet')
      fix(next)
    },
  })
}
