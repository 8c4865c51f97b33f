import { usePageFocus } from '@/utils/navigation/page'

/** Of a black page: what lies under the device's own bars is black, too, while it is in front. */
export function useBlackEdges(): void {
  const { classList } = document.documentElement
  usePageFocus(
    () => classList.add('black'),
    () => classList.remove('black'),
  )
}
