/*
 * Lists the kinds of dataset that a new layer can have and passes the pressed one to the AddLayer
 * page, together with everything this page was given.
 */
import { ScrollView } from 'react-native'
import type { DatasetKind } from '@/bridge/EngineBridge'
import { Container } from '@/components'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { AddLayerParams } from './AddLayer'
import { datasetKinds } from './ChooseDatasource'
import { KindRow } from './KindRow'

/** What a new layer will hold. */
export function DataSets(objects: Omit<AddLayerParams, 'type'>) {
  // The type is spread in last, so it wins over one that the objects might carry at run time.
  const open = (type: DatasetKind) => NavigationService.navigate('AddLayer', { ...objects, type })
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
