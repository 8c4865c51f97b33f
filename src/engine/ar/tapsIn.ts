import type { ArSession } from './types'

/** Tells where fingers tap the picture. The Enter key taps its middle. The answer ends it. */
export function tapsIn({ room }: ArSession, onTap: (x: number, y: number) => void): () => void {
  const tap = ({ clientX, clientY }: MouseEvent) => onTap(clientX, clientY)
  const press = ({ key }: KeyboardEvent) => {
    if (key === 'Enter') onTap(...middleOfRoom(room))
  }
  room.addEventListener('click', tap)
  room.addEventListener('keydown', press)
  return () => {
    room.removeEventListener('click', tap)
    room.removeEventListener('keydown', press)
  }
}

export function middleOfRoom(room: HTMLElement): [x: number, y: number] {
  const { left, top, width, height } = room.getBoundingClientRect()
  return [left + width / 2, top + height / 2]
}
