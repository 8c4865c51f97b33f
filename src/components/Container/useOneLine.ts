import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import type { Text, View } from 'react-native'

/** Smaller ones are hard to read in the rain. */
const least = 13
/** Between two lines a blank is lost, and other devices have wider letters. */
const air = 1.05

/** How long a text is in letters of this size. It is always asked in the same ones: others are rounded otherwise. */
function lengthIn(text: HTMLElement, fontSize: number): number {
  const shown = text.style.fontSize
  text.style.fontSize = `${fontSize}px`
  const range = document.createRange()
  range.selectNodeContents(text)
  const length = [...range.getClientRects()].reduce((sum, line) => sum + line.width, 0)
  text.style.fontSize = shown
  return length
}

/**
 * The size of letters with which a title stays in one line, if they aren't too small; else the usual one. `taken`: how much of
 * its room others have.
 */
export function useOneLine(
  title: RefObject<Text | null>,
  room: RefObject<View | null>,
  taken: number,
  usual: number,
): number {
  const [fontSize, setFontSize] = useState(usual)
  const measure = useEffectEvent(() => {
    if (!title.current || !room.current) return
    const width = (room.current as unknown as HTMLElement).clientWidth - taken
    if (width <= 0) return
    const length = lengthIn(title.current as unknown as HTMLElement, usual) * air
    const fitting = Math.floor((usual * width) / length)
    setFontSize(fitting >= least ? Math.min(usual, fitting) : usual)
  })
  // Whatever stands beside the title may have changed with every drawing.
  useLayoutEffect(() => measure())
  // A page that is turned with its device glides to its new width.
  useEffect(() => {
    if (!room.current) return
    const observer = new ResizeObserver(() => measure())
    observer.observe(room.current as unknown as HTMLElement)
    return () => observer.disconnect()
  }, [room])
  return fontSize
}
