import type { Stage } from './stage'

/** Part of the map's shorter side that one press moves it by. */
const step = 0.25

const ways: Partial<Record<string, readonly [right: number, down: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}
const nearer: Partial<Record<string, number>> = { '+': 2, '=': 2, '-': 0.5 }

/** While the map has the keyboard, arrows move it, plus and minus zoom. Answers the way to stop it. */
export function watchKeys(host: HTMLElement, stage: Stage): () => void {
  const press = (event: KeyboardEvent) => {
    if (event.target !== host || event.ctrlKey || event.altKey || event.metaKey) return
    const way = ways[event.key]
    const zoom = nearer[event.key]
    if (way) {
      const { width, height } = stage.size()
      const far = Math.min(width, height) * step
      stage.moveTo({ center: stage.toMap({ x: width / 2 + way[0] * far, y: height / 2 + way[1] * far }) })
    } else if (zoom) stage.moveTo({ zoom })
    else return
    event.preventDefault()
  }
  host.addEventListener('keydown', press)
  return () => host.removeEventListener('keydown', press)
}
