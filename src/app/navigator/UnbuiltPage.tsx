import { Container } from '@/components'
import { words } from '@/components/words'
import { PlainMessage } from '../PlainMessage'

/** Stands for every page that isn't built yet. */
export function UnbuiltPage() {
  return (
    <Container headerProps={{}}>
      <PlainMessage text={words().Application.UNBUILT} />
    </Container>
  )
}
