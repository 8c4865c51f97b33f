/*
 * Draws a button for each of four online map sources, which opens the map screen with that source
 * and its title.
 */
import { StyleSheet, View } from 'react-native'
import { TextBtn } from '@/components'
import { type BaseMap, ConstOnline } from '@/constants/ConstOnline'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'

/**
 * A function, so that the titles are looked up at each render, in the language that `words` gives
 * then. An entry holds one map or a list of them, handed on as it is.
 */
function sources(): [title: string, map: BaseMap | BaseMap[]][] {
  const { Application, Workspace_Tools } = words()
  return [
    [Application.TIANDITU, ConstOnline.TD],
    [Workspace_Tools.BAIDU, ConstOnline.Baidu],
    ['OSM', ConstOnline.OSM],
    [Workspace_Tools.GOOGLE, ConstOnline.Google],
  ]
}

/** Online maps, each of which opens alone. */
export const BtnbarLoad = () => (
  <View style={styles.row}>
    {sources().map(([title, wsData]) => (
      <TextBtn
        key={title}
        btnText={title}
        btnClick={() => NavigationService.navigate('MapView', { wsData, isExample: true, mapTitle: title })}
      />
    ))}
  </View>
)

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-around' },
})
