/*
 * Turns pointer events into places measured from a picker's middle: a press captures the pointer
 * and sets a flag, moves count while it is set, and letting go or a cancel clears it.
 */
import { type RefObject, useRef } from 'react'
import type { NativeSyntheticEvent, View } from 'react-native'
import type { Place } from './places'

type PointerAnswer = (event: NativeSyntheticEvent<unknown>) => void

/** Reports where a finger is in a picker, from its first touch on until it lets go, also when it leaves the picker. */
export function useDragPlace(
  picker: RefObject<View | null>,
  radius: number,
  onPlace: (place: Place, isStart: boolean) => void,
) {
  const isDown = useRef(false)
  function report(event: NativeSyntheticEvent<unknown>, isStart: boolean) {
    const { clientX, clientY } = event.nativeEvent as PointerEvent
    // Measured anew for each report, as the picker may have moved on the screen since the last
    // one.
    const box = (picker.current as unknown as HTMLElement).getBoundingClientRect()
    const middle = { x: box.left + box.width / 2, y: box.top + box.height / 2 }
    // With a middle at 150 and a radius of 100, a `clientX` of 200 gives 0.5; past the rim the
    // shares exceed 1.
    onPlace({ x: (clientX - middle.x) / radius, y: (clientY - middle.y) / radius }, isStart)
  }
  const onPointerDown: PointerAnswer = (event) => {
    const { pointerId } = event.nativeEvent as PointerEvent
    ;(picker.current as unknown as HTMLElement).setPointerCapture(pointerId)
    isDown.current = true
    report(event, true)
  }
  const onPointerMove: PointerAnswer = (event) => {
    // A mouse also sends moves while no button is down.
    if (isDown.current) report(event, false)
  }
  const onPointerUp: PointerAnswer = () => {
    isDown.current = false
  }
  return { onPointerDown, onPointerMove, onPointerUp, onPointerCancel: onPointerUp }
}
