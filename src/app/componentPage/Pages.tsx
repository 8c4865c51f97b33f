import { NavigationRouteContext } from '@react-navigation/native'
import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import {
  ColorPickerPage,
  type ColorPickerPageParams,
  InputPage,
  type InputPageParams,
  InputStyledText,
  type InputStyledTextParams,
} from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { Sample } from './Sample'

const say = (report: unknown) => Toast.show(JSON.stringify(report))

export function Pages() {
  const { Map_Settings } = words()
  return (
    <>
      <Sample name="InputPage: name">
        <Page<InputPageParams>
          low
          params={{ type: 'name', value: '1road', headerTitle: Map_Settings.MAP_NAME, cb: say }}
        >
          <InputPage />
        </Page>
      </Sample>
      <Sample name="InputStyledText">
        <Page<InputStyledTextParams>
          low
          params={{ headerTitle: Map_Settings.REMARKS, cb: (value, style) => say({ value, style }) }}
        >
          <InputStyledText />
        </Page>
      </Sample>
      <Sample name="ColorPickerPage">
        <Page<ColorPickerPageParams> params={{ defaultColor: '#3366CC', cb: say }}>
          <ColorPickerPage />
        </Page>
      </Sample>
      <Sample name="ColorPickerPage: ColorWheel">
        <Page<ColorPickerPageParams> params={{ colorViewType: 'ColorWheel', cb: say }}>
          <ColorPickerPage />
        </Page>
      </Sample>
    </>
  )
}

interface PageProps<Params> {
  params: Params
  low?: boolean
  children: ReactNode
}

/** A page as the navigator draws it, opened with these parameters. */
function Page<Params extends object>({ params, low, children }: PageProps<Params>) {
  return (
    <NavigationRouteContext.Provider value={{ key: 'sample', name: 'sample', params }}>
      <View style={[styles.page, low && styles.low]}>{children}</View>
    </NavigationRouteContext.Provider>
  )
}

const styles = StyleSheet.create({
  page: { width: '100%', height: 720, borderWidth: 1, borderColor: '#DBDFE5' },
  low: { height: 380 },
})
