import { EventConst } from '@/engine/codes/EventConst'
import { forward } from './operations'
import { subscribe } from './subscribe'

/** Photos of vehicles that stand where they may not. */
export const OIllegallyParkView = {
  ...forward('OIllegallyParkView', { onStart: [], onDestroy: [] }),
  /** The callback gets the path of each photo, until the answer is removed. */
  setIllegallyParkListener: ({ callback }: { callback: (path: string) => void }) =>
    subscribe(EventConst.ILLEGALLYPARK, callback),
}
