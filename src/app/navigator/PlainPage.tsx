import { useRoute } from '@react-navigation/native'
import { Container, MainTabBar } from '@/components'
import { AppTabs } from '@/constants/AppTabs'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { PlainMessage } from '../PlainMessage'

/** Says a few words in place of a page. The way out is where that page would have it. */
export function PlainPage({ text }: { text: string }) {
  const { name } = useRoute()
  const isTab = Object.values<string>(AppTabs).includes(name)
  const wayOut = isTab
    ? { withoutHeader: true, bottomBar: <MainTabBar navigation={NavigationService} /> }
    : { headerProps: {} }
  return (
    <Container showFullInMap hideInBackground={false} {...wayOut}>
      <PlainMessage text={text} />
    </Container>
  )
}
