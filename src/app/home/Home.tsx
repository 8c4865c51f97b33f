import { Container, MainTabBar } from '@/components'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { ModuleList } from './ModuleList'

export function Home() {
  return (
    <Container withoutHeader bottomBar={<MainTabBar navigation={NavigationService} />}>
      <ModuleList />
    </Container>
  )
}
