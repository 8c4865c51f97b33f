import { Button } from '@/components'
import { getLanguage } from '@/language'
import { PlainMessage } from './PlainMessage'
import { Restoring } from './Restoring'
import { useKeptLanguage } from './useKeptLanguage'

/** A page can't end itself: it says that nothing runs any more. */
export function EndPage() {
  const language = useKeptLanguage()
  if (!language) return <Restoring />
  const { ENDED, START_AGAIN } = getLanguage(language).Application
  return (
    <PlainMessage title="Quorvi" text={ENDED}>
      <Button title={START_AGAIN} onPress={() => location.reload()} />
    </PlainMessage>
  )
}
