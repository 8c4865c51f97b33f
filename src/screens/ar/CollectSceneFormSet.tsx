/*
 * Lets the user correct the device's position by hand or by automatic location and hands the
 * result to the caller. A point passed in as a prop is written into the coordinate panel, the
 * location button overwrites the panel with a fresh reading, and the confirm button in the header
 * reads the panel back. The panel itself holds the coordinates, so this component has no state of
 * its own and reaches the panel through a ref.
 */
import { useEffect, useRef } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { Container, type ContainerHandle, TextBtn } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { Toast } from '@/utils/toast'
import {
  type Coordinate,
  type CoordinateInputHandle,
  CoordinateInputView,
} from '../navigation/CoordinateInputView'
import { enteredPoint } from './enteredPoint'
import { fillInPosition } from './fillInPosition'

interface CollectSceneFormSetProps {
  point?: Coordinate
  /** Closes the page and gives its own picture the new place. */
  fixedPositions(point: Coordinate): void
}

/** Says anew where the device stands, while the camera's picture goes on. */
export function CollectSceneFormSet({ point, fixedPositions }: CollectSceneFormSetProps) {
  const frame = useRef<ContainerHandle>(null)
  const panel = useRef<CoordinateInputHandle>(null)
  const { Profile, Map_Settings } = words()

  useEffect(() => {
    // Runs again whenever the prop is a different object, even one with equal numbers, and then
    // replaces what was typed. Without a point the panel keeps its content.
    if (point) panel.current?.updateLatitudeAndLongitude(point)
  }, [point])

  const locate = () => fillInPosition(panel.current, frame.current)
  const confirm = () => {
    // Undefined for 0/0 and for values beyond 180 or 90 degrees. In that case the page stays open
    // and asks for a position.
    const entered = enteredPoint(panel.current)
    if (entered) fixedPositions(entered)
    else Toast.show(Profile.MAP_AR_DATUM_ENTER_CURRENT_POSITION)
  }
  return (
    <Container
      ref={frame}
      showFullInMap
      headerProps={{
        title: Profile.MAP_AR_DATUM_SETTING,
        headerRight: <TextBtn btnText={Map_Settings.CONFIRM} btnClick={confirm} />,
      }}
    >
      <ScrollView contentContainerStyle={styles.body}>
        <Text style={styles.text}>
          {`${Profile.MAP_AR_DATUM_POSITION} (${Profile.MAP_AR_DATUM_PLEASE_TOWARDS_SOUTH})`}
        </Text>
        <View style={styles.line} />
        <CoordinateInputView ref={panel} isEdit />
        <View style={styles.ways}>
          <TextBtn btnText={Profile.MAP_AR_DATUM_AUTO_LOCATION} btnClick={() => void locate()} />
        </View>
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({
  body: { width: '100%', maxWidth: 640, alignSelf: 'center' },
  text: { padding: 16, fontSize: letters(16), lineHeight: letters(23), textAlign: 'left', color: look.ink },
  line: { height: 1, backgroundColor: look.line },
  ways: { padding: 8, flexDirection: 'row', justifyContent: 'flex-end' },
})
