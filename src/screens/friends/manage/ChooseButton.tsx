import { TextBtn } from '@/components'
import { words } from '@/language'

/** In the header of a page on which people are ticked. */
export const ChooseButton = ({ count, onPress }: { count: number; onPress: () => void }) => (
  <TextBtn
    btnText={`${words().Friends.CONFIRM2}(${count})`}
    btnClick={() => count > 0 && onPress()}
    isReady={count > 0}
  />
)
