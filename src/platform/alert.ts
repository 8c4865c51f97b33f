/**
 * Shows a message in a modal dialog that is built anew for each call, and settles once that dialog
 * is closed and removed. Title and message go in as text, so markup in them is shown literally.
 */
export interface Alert {
  /** Shows a message until the user closes it. Nothing else stops meanwhile. */
  show(message: string, title?: string): Promise<void>
}

export const alert: Alert = {
  async show(message, title = '') {
    const dialog = document.createElement('dialog')
    const heading = document.createElement('h2')
    const text = document.createElement('p')
    const form = document.createElement('form')
    const close = document.createElement('button')
    heading.textContent = title
    text.textContent = message
    close.textContent = 'OK'
    // Submitting such a form closes the dialog without a request, so the button needs no listener.
    form.method = 'dialog'
    dialog.className = 'alert'
    dialog.setAttribute('role', 'alertdialog')
    dialog.setAttribute('aria-label', title || message)
    form.append(close)
    dialog.append(...(title ? [heading] : []), text, form)
    document.body.append(dialog)
    dialog.showModal()
    await new Promise((closed) => dialog.addEventListener('close', closed))
    dialog.remove()
  },
}
