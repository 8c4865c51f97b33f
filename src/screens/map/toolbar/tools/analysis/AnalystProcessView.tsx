/*
 * Shows a panel with three ways into the pages for registration and projection. The entries pair a
 * text and an image with a function that navigates, and the view lays them out as buttons in a
 * table whose columns and letter size follow the screen.
 */
import { ScrollView, StyleSheet } from 'react-native'
import { getThemeAssets } from '@/assets'
import { MTBtn, TableList, UsualTitle } from '@/components'
import { look } from '@/components/look'
import { useDevice } from '@/components/useDevice'
import { widestWord } from '@/components/widestWord'
import { words } from '@/language'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'

/**
 * Called at each render, so that texts and images are those of the language and theme in use by
 * then.
 */
function entries(userName: string) {
  const { analyst } = getThemeAssets()
  const texts = words().Analyst_Modules
  return [
    {
      title: texts.REGISTRATION_CREATE,
      image: analyst.analysis_new_registration_light,
      open: () => NavigationService.navigate('RegistrationDatasetPage', {}),
    },
    {
      title: texts.REGISTRATION_SPEEDINESS,
      image: analyst.analysis_rapid_registration_light,
      // Opens the same page as the entry above; pageType 1 and the user's name are what set the
      // quick way apart.
      open: () => NavigationService.navigate('RegistrationDatasetPage', { pageType: 1, userName }),
    },
    {
      title: texts.PROJECTION_TRANSFORMATION,
      image: analyst.analysis_converter,
      open: () => NavigationService.navigate('ProjectionTransformationPage', {}),
    },
  ]
}

/** What there is to bring data to their place. */
export function AnalystProcessView({ userName }: { userName: string }) {
  // An upright or square screen gets three columns, a wide one a single column.
  const { width, height } = useDevice()
  const data = entries(userName)
  // The longest word fits into a third of a narrow phone.
  const fitting = Math.min(width, height) / 3 / widestWord(data.map(({ title }) => title))
  // The smaller side counts, so turning the phone keeps the letter size. On a screen of 360 by 800
  // with a widestWord of 10, fitting is 360 / 3 / 10 = 12; fontSizeXs remains the upper limit,
  // however short the words are.
  const fontSize = Math.min(size.fontSize.fontSizeXs, fitting)
  return (
    <ScrollView style={styles.panel}>
      <UsualTitle title={words().Map_Module.MAP_ANALYST} themeColor={look.held} />
      <TableList
        data={data}
        column={width > height ? 1 : 3}
        renderCell={({ item }) => (
          <MTBtn
            title={item.title}
            image={item.image}
            textStyle={{ fontSize }}
            onPress={item.open}
            style={styles.cell}
            imageStyle={styles.image}
          />
        )}
      />
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  panel: { flex: 1, backgroundColor: look.surface },
  cell: { width: '100%', height: 96 },
  image: { width: 36, height: 36 },
})
