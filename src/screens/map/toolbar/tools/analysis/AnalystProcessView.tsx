import { Image, Pressable, ScrollView, StyleSheet, Text } from 'react-native'
import { getThemeAssets } from '@/assets'
import { TableList, UsualTitle } from '@/components'
import { look } from '@/components/look'
import { words } from '@/components/words'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'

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
export const AnalystProcessView = ({ userName }: { userName: string }) => (
  <ScrollView style={styles.panel}>
    <UsualTitle title={words().Map_Module.MAP_ANALYST} themeColor={look.held} />
    <TableList
      data={entries(userName)}
      column={4}
      renderCell={({ item }) => (
        <Pressable
          role="button"
          aria-label={item.title}
          onPress={item.open}
          style={({ pressed }) => [styles.cell, pressed && styles.held]}
        >
          <Image source={item.image} style={styles.image} />
          <Text style={[styles.title, { fontSize: size.fontSize.fontSizeSm }]}>{item.title}</Text>
        </Pressable>
      )}
    />
  </ScrollView>
)

const styles = StyleSheet.create({
  panel: { flex: 1, backgroundColor: look.surface },
  cell: { minHeight: 96, gap: 6, paddingVertical: 10, paddingHorizontal: 4, alignItems: 'center' },
  held: { backgroundColor: look.held },
  image: { width: 36, height: 36 },
  title: { color: look.ink, textAlign: 'center' },
})
