import { Component, type ReactNode } from 'react'
import { words } from '@/language'
import { PlainPage } from './PlainPage'

/** Keeps a page that breaks down from taking the application with it. */
export class PageFault extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }
  override render() {
    if (!this.state.hasFailed) return this.props.children
    return <PlainPage text={words().Application.PAGE_BROKEN} />
  }
}
