import type { Fix, Position, PositionError } from '@/platform/position'

/**
 * Tells every new position, and soon when there is none any more. After so long without a word, in ms, the receiver is asked:
 * one that lies still says nothing by itself. The answer ends it.
 */
export function steadyWatch(
  receiver: Position,
  hear: (fix: Fix) => void,
  miss: (error: PositionError) => void,
  silence = 20_000,
): () => void {
  let isOver = false
  let timer: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    clearTimeout(timer)
    if (!isOver) timer = setTimeout(() => receiver.current().then(onFix, onError), silence)
  }
  const thenWait =
    <Value>(tell: (value: Value) => void) =>
    (value: Value) => {
      if (isOver) return
      tell(value)
      wait()
    }
  const onFix = thenWait(hear)
  const onError = thenWait(miss)
  const stop = receiver.watch(onFix, onError)
  wait()
  return () => {
    isOver = true
    clearTimeout(timer)
    stop()
  }
}
