import type { ReactNode, Ref } from 'react'
import { StyleSheet } from 'react-native'
import { Container, type ContainerHandle } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { MapToolbar } from '../map/MapToolbar'

/** What the tabs of an open map or scene are opened with. */
export interface SceneTabProps {
  /** The kind of map module. All scenes have the same. */
  type?: string
}

interface Props {
  ref?: Ref<ContainerHandle>
  /** The place of its tab. */
  tab: number
  /** At the end of the header. */
  button?: ReactNode
  children: ReactNode
}

/** The frame of the pages beside an open scene. */
export const ScenePage = ({ ref, tab, button, children }: Props) => (
  <Container
    ref={ref}
    style={styles.page}
    headerProps={{
      title: words().Map_Module.MAP_3D,
      withoutBack: true,
      titleAtStart: true,
      headerRight: button,
    }}
    bottomBar={<MapToolbar type="MAP_3D" initIndex={tab} />}
    onOverlayPress={() => NavigationService.navigate('Map3D')}
  >
    {children}
  </Container>
)

const styles = StyleSheet.create({
  page: { backgroundColor: look.surface },
})
