import { type Ref, useImperativeHandle, useState } from 'react'
import type { StyleProp, ViewStyle } from 'react-native'
import { words } from '@/language'
import { getMediaTypeByPath } from '../checkType'
import { useBackKey } from '../useBackKey'
import { WholeScreen } from '../WholeScreen'
import { MediaImageView } from './MediaImageView'
import { MediaVideoView } from './MediaVideoView'

export const TYPE = { PHOTO: 'photo', VIDEO: 'video', AUDIO: 'audio' } as const

export interface MediaViewerHandle {
  /** Toggles without a flag. Showing needs the path of the file each time. */
  setVisible(visible?: boolean, uri?: string): void
}

export interface MediaViewerProps {
  ref?: Ref<MediaViewerHandle>
  uri?: string
  /** Over the whole screen in place of the view that holds it. */
  isModal?: boolean
  /** On videos; a picture is left by a tap. */
  withBackBtn?: boolean
  /** Of a picture's page. */
  containerStyle?: StyleProp<ViewStyle>
}

/** Shows one photo or video. */
export function MediaViewer({
  ref,
  isModal = false,
  withBackBtn,
  containerStyle,
  ...props
}: MediaViewerProps) {
  const [{ visible, uri }, setShown] = useState({ visible: false, uri: props.uri ?? '' })
  useImperativeHandle(
    ref,
    () => ({
      setVisible: (next, uri = '') => setShown((last) => ({ visible: next ?? !last.visible, uri })),
    }),
    [],
  )
  const isShown = visible && uri !== ''
  // The page below must not answer the back key meanwhile.
  useBackKey(isShown && isModal, () => undefined)

  if (!isShown) return null
  const hide = () => setShown({ visible: false, uri: '' })
  const page =
    getMediaTypeByPath(uri) === TYPE.VIDEO ? (
      <MediaVideoView key={uri} uri={uri} withBackBtn={withBackBtn} backAction={hide} />
    ) : (
      <MediaImageView key={uri} uri={uri} containerStyle={containerStyle} backAction={hide} />
    )
  if (!isModal) return page
  return (
    <WholeScreen visible ground="#000000" aria-label={words().Map_Tools.PHOTO}>
      {page}
    </WholeScreen>
  )
}
