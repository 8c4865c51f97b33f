const scrolling = ['touchmove', 'wheel']

/**
 * Looks again and again at a page that may still change. Whoever scrolls it has it rest, until they go on to a field: what
 * passes below a message mustn't make it jump. Answers how to end it.
 */
export function untilScrolled(lookAgain: () => void, page: EventTarget = document): () => void {
  let timer: ReturnType<typeof setInterval>
  const rest = () => clearInterval(timer)
  const begin = () => {
    rest()
    lookAgain()
    timer = setInterval(lookAgain, 150)
  }
  begin()
  for (const event of scrolling) page.addEventListener(event, rest, { passive: true })
  page.addEventListener('focusin', begin)
  return () => {
    rest()
    for (const event of scrolling) page.removeEventListener(event, rest)
    page.removeEventListener('focusin', begin)
  }
}
