/*
 * Opens the album list in a React root of its own, on an element appended to the body, so any code
 * can call it without a place in the page's tree. Choosing items passes them to the caller's
 * `callback` and closes; leaving closes without calling it.
 */
import { createRoot } from 'react-dom/client'
import { filled, words } from '@/language'
import { wantsCalm } from '../glide'
import { look } from '../look'
import { useBackKey } from '../useBackKey'
import { WholeScreen } from '../WholeScreen'
import { AlbumListView, type AlbumOptions } from './AlbumListView'

/**
 * A function, so the words are looked up when the alert is needed.
 */
const limitText = (maxSize: number) => filled(words().Application.PHOTO_LIMIT, { maxSize })

let isOpen = false

/** Lets the user choose photos and videos, over whatever shows. While one picker is open, another call does nothing. */
export function getAlbum(options: AlbumOptions): void {
  if (isOpen) return
  isOpen = true
  const place = document.createElement('div')
  document.body.append(place)
  const root = createRoot(place)
  // Drops the root before its element, then lets the next call open a picker.
  function close() {
    root.unmount()
    place.remove()
    isOpen = false
  }
  const { callback, ...wanted } = { ...AlbumListView.defaults, ...options }
  root.render(
    <PhotoModalPage
      {...wanted}
      close={close}
      callback={(items) => {
        // The picker still counts as open here, so a `getAlbum` called directly inside `callback`
        // does nothing.
        callback(items)
        close()
      }}
    />,
  )
}

export const ImagePicker = { getAlbum }

/** The back key closes the picker without an answer. */
function PhotoModalPage({ close, ...options }: AlbumOptions & { close: () => void }) {
  useBackKey(true, close)
  return (
    <WholeScreen
      visible
      ground={look.surface}
      aria-label={words().Application.CHOOSE}
      animationType={wantsCalm() ? 'none' : 'slide'}
      onRequestClose={close}
    >
      <AlbumListView maxSizeChooseAlert={limitText} {...options} />
    </WholeScreen>
  )
}
