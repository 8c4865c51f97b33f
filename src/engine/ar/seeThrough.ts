/**
 * A tracked session draws its picture behind the whole page: nothing may cover it. The answer gives everything back its
 * look.
 */
export function seeThrough(room: HTMLElement): () => void {
  const backs: (() => void)[] = []
  const set = (element: HTMLElement, name: string, value: string) => {
    const before = element.style.getPropertyValue(name)
    element.style.setProperty(name, value, 'important')
    backs.push(() => element.style.setProperty(name, before))
  }
  for (let element: HTMLElement | null = room; element; element = element.parentElement) {
    set(element, 'background', 'transparent')
    for (let below = element.previousElementSibling; below; below = below.previousElementSibling)
      if (below instanceof HTMLElement && covers(below, room)) set(below, 'visibility', 'hidden')
  }
  return () => {
    for (const back of backs) back()
  }
}

function covers(element: HTMLElement, room: HTMLElement): boolean {
  return element.offsetWidth >= room.offsetWidth && element.offsetHeight >= room.offsetHeight
}
