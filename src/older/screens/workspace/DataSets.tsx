import { ScrollView } from 'react-native'
import { Container } from '@/components'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageParams } from '@/utils/navigation/page'
import { datasetKinds } from './ChooseDatasource'
import { KindRow } from './KindRow'

/** What a new layer will hold. */
export function DataSets() {
  const objects = usePageParams()
  const open = (type: number) => NavigationService.navigate('AddLayer', { ...objects, type })
  return (
    <Container headerProps={{ title: words().Workspace_Pages.CHOOSE_LAYER_TYPE }}>
      <ScrollView>
        {datasetKinds().map(([name, type]) => (
          <KindRow key={type} name={name} type={type} onPress={() => open(type)} />
        ))}
      </ScrollView>
    </Container>
  )
}
