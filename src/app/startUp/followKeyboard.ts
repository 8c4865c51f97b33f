/**
 * Apple's browser lays its keyboard over the page and moves the page up, header and all. So the pages end above the
 * keyboard, as the other browsers have them, and the page stays where it is.
 */
export function followKeyboard(): void {
  const view = window.visualViewport
  const page = document.documentElement
  const follow = () => {
    const field = document.activeElement
    // Whoever has enlarged the page sees a part of it, with and without a keyboard.
    const isOpen = view?.scale === 1 && field?.matches('input, textarea')
    const height = isOpen ? Math.max(0, Math.round(page.clientHeight - view.height)) : 0
    page.style.setProperty('--keyboard', `${height}px`)
    if (height === 0) return
    field?.scrollIntoView({ block: 'nearest' })
    scrollTo(0, 0)
  }
  view?.addEventListener('resize', follow)
  // By then the next field has the focus. Not every version tells that the keyboard has gone.
  addEventListener('focusout', () => setTimeout(follow))
}
