import { Component, type ReactNode } from 'react'
import { words } from '@/language'
import { Toast } from '@/utils/toast'

/** One that breaks down again within so many milliseconds would do so for ever. */
const hopeless = 1000

/**
 * Keeps a dialog that breaks down from taking the page below along. It closes, and the next question finds a new one; what
 * breaks down at once stays away.
 */
export class DialogFault extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false }
  #last = Number.NEGATIVE_INFINITY

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }
  override componentDidCatch(error: unknown) {
    console.error(`A dialog has broken down: ${error}`)
    const isHopeless = performance.now() - this.#last < hopeless
    this.#last = performance.now()
    if (isHopeless) return
    Toast.show(words().Application.DIALOG_BROKEN, { duration: Toast.DURATION.TOAST_LONG })
    this.setState({ hasFailed: false })
  }
  override render() {
    return this.state.hasFailed ? null : this.props.children
  }
}
