/*
 * Shows a wrapping row of buttons, each of which navigates to MapView with one online source as
 * its data, marked as an example.
 */
import { StyleSheet, View } from 'react-native'
import { TextBtn } from '@/components'
import { type BaseMap, ConstOnline } from '@/constants/ConstOnline'
import type { MapViewParams } from '@/screens/map/MapViewParams'
import { NavigationService } from '@/utils/navigation/NavigationService'

/**
 * The title serves as React key, button text and map title at once, so it must be unique. A source
 * may be one base map or a list of them.
 */
const sources: [title: string, map: BaseMap | BaseMap[]][] = [
  ['天地图', ConstOnline.TD],
  ['百度', ConstOnline.Baidu],
  ['OSM', ConstOnline.OSM],
  ['谷歌', ConstOnline.Google],
]

/** Online maps, each of which opens alone. */
export const BtnbarLoad = () => (
  <View style={styles.row}>
    {sources.map(([title, wsData]) => (
      <TextBtn
        key={title}
        btnText={title}
        btnClick={() =>
          NavigationService.navigate('MapView', {
            ...({ wsData, isExample: true, mapTitle: title } satisfies MapViewParams),
          })
        }
      />
    ))}
  </View>
)

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-around' },
})
