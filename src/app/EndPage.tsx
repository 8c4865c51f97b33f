import { Button } from '@/components'
import { words } from '@/language'
import { PlainMessage } from './PlainMessage'

/** A page can't end itself: it says that nothing runs any more. */
export function EndPage() {
  const { ENDED, START_AGAIN } = words().Application
  return (
    <PlainMessage title="Quorvi" text={ENDED}>
      <Button title={START_AGAIN} onPress={() => location.reload()} />
    </PlainMessage>
  )
}
