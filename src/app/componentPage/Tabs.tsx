/*
 * Shows the main tab bar inside a real navigator with a single page, in a frame of fixed height.
 * The bar's tabs come from the application's store, which is filled before the first child is
 * drawn.
 */
import { NavigationContainer } from '@react-navigation/native'
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Container, MainTabBar } from '@/components'
import { persistor, StoreProvider, setModules, store } from '@/store'
import { CardStack } from '../navigator/CardStack'
import { Sample } from './Sample'

const Home = () => <Container withoutHeader bottomBar={<MainTabBar />} />

/** The bar reads the store and its page's name, so this section brings both along. */
export function Tabs() {
  // useState serves here for its initializer, which runs during the first render, before the
  // children render. An effect would run after them, and the bar would first be drawn without
  // these modules. The state itself is unused. The dispatch changes the shared store, so the
  // modules stay set after this section is gone.
  useState(() => {
    store.dispatch(setModules({ tabModules: ['Friend', 'Find', 'Mine'] }))
  })
  return (
    <Sample name="MainTabBar">
      <View style={styles.page}>
        <StoreProvider store={store} persistor={persistor}>
          <NavigationContainer documentTitle={{ enabled: false }}>
            <CardStack pages={[{ name: 'Home', component: Home }]} entranceOf={() => 'fade'} />
          </NavigationContainer>
        </StoreProvider>
      </View>
    </Sample>
  )
}

const styles = StyleSheet.create({
  page: { alignSelf: 'stretch', height: 300, borderWidth: 1, borderColor: '#DBDFE5' },
})
