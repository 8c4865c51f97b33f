/*
 * Shows one of two fixed words on a page titled with its route's name.
 */
import { useRoute } from '@react-navigation/native'
import { Text } from 'react-native'
import { Container } from '@/components'

export function PlainMessage({ about }: { about: 'broken' | 'unbuilt' }) {
  return (
    <Container headerProps={{ title: useRoute().name }}>
      <Text>{about}</Text>
    </Container>
  )
}
