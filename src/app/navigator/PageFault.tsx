import { Component, type ReactNode } from 'react'
import { PlainMessage } from './PlainMessage'

/** Keeps a page that breaks down from taking the application with it. */
export class PageFault extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }
  override render() {
    return this.state.hasFailed ? <PlainMessage about="broken" /> : this.props.children
  }
}
