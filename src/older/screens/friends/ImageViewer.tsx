import { type Ref, useImperativeHandle, useState } from 'react'
import type { HistoryEntry } from '@/conversation'
import { ChatImageViewer } from '@/screens/friends/chat/ChatImageViewer'

export interface ImageViewerHandle {
  setImageUri(address: string): void
  /** Whose picture it is. One that hasn't come yet can be fetched. */
  setPicMsg(message: HistoryEntry): void
  setVisible(visible: boolean): void
}

interface Props {
  ref?: Ref<ImageViewerHandle>
  receivePicture?(message: HistoryEntry): void
}

/** A picture over the whole screen, as conversations show theirs. */
export function ImageViewer({ ref, receivePicture }: Props) {
  const [uri, setImageUri] = useState<string>()
  const [message, setPicMsg] = useState<HistoryEntry>()
  const [isVisible, setVisible] = useState(false)
  useImperativeHandle(ref, () => ({ setImageUri, setPicMsg, setVisible }), [])
  if (!isVisible) return null
  return (
    <ChatImageViewer
      uri={uri}
      message={message}
      progress={0}
      load={(wanted) => receivePicture?.(wanted)}
      close={() => setVisible(false)}
    />
  )
}
