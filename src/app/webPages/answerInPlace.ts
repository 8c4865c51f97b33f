/** Nothing: the page comes from another server, which keeps it to itself. */
export const ownPageIn = (frame: HTMLIFrameElement): Document | undefined =>
  frame.contentDocument ?? undefined

/**
 * Shows what our own host answers to a form in the form's place. The browser would make a step of its history out of each
 * answer, and it can't show one again: whoever goes back there sees a white page. `work` hears of each form that goes out.
 */
export function answerInPlace(page: Document, work: (sending: Promise<void>) => void): void {
  let isUnderWay = false
  async function send(form: HTMLFormElement, pressed: HTMLElement | null): Promise<void> {
    const fields = new FormData(form)
    const name = pressed?.getAttribute('name')
    if (name) fields.append(name, pressed?.getAttribute('value') ?? '')
    const body = new URLSearchParams([...fields].map(([key, value]) => [key, String(value)]))
    const answer = await fetch(page.URL, { method: 'POST', body })
    if (!answer.ok) throw new Error(`${page.URL} answers ${answer.status}`)
    const next = new DOMParser().parseFromString(await answer.text(), 'text/html')
    page.documentElement.replaceWith(page.adoptNode(next.documentElement))
    page.querySelector<HTMLElement>('[autofocus]')?.focus()
  }
  page.addEventListener('submit', (event) => {
    const form = event.target as HTMLFormElement
    if (form.method !== 'post' || form.hasAttribute('action')) return
    event.preventDefault()
    if (isUnderWay) return
    isUnderWay = true
    work(
      send(form, event.submitter).finally(() => {
        isUnderWay = false
      }),
    )
  })
}
