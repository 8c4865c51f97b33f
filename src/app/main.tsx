import { NavigationContainer } from '@react-navigation/native'
import { createStackNavigator } from '@react-navigation/stack'
import { createRoot } from 'react-dom/client'
import { Text, View } from 'react-native'

const Stack = createStackNavigator()
const Hello = () => (
  <View>
    <Text>Quorvi</Text>
  </View>
)
const root = document.getElementById('root')
if (root)
  createRoot(root).render(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="Hello" component={Hello} />
      </Stack.Navigator>
    </NavigationContainer>,
  )
