import { NavigationContainer } from '@react-navigation/native'
import { createStackNavigator } from '@react-navigation/stack'
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Container, MainTabBar } from '@/components'
import { persistor, StoreProvider, setModules, store } from '@/store'
import { Sample } from './Sample'

const Stack = createStackNavigator()

/** The bar reads the store, so this section brings one along. */
export function Tabs() {
  useState(() => {
    store.dispatch(setModules({ tabModules: ['Friend', 'Find', 'Mine'] }))
  })
  return (
    <Sample name="MainTabBar">
      <View style={styles.page}>
        <StoreProvider store={store} persistor={persistor}>
          <NavigationContainer>
            <Stack.Navigator screenOptions={{ headerShown: false }}>
              <Stack.Screen name="Home">
                {({ navigation }) => (
                  <Container withoutHeader bottomBar={<MainTabBar navigation={navigation} />} />
                )}
              </Stack.Screen>
            </Stack.Navigator>
          </NavigationContainer>
        </StoreProvider>
      </View>
    </Sample>
  )
}

const styles = StyleSheet.create({
  page: { alignSelf: 'stretch', height: 300, borderWidth: 1, borderColor: '#DBDFE5' },
})
