/*
 * Shows rows and a list that forms of analyses are built from, as samples to try by hand. What is
 * typed or chosen goes to `say`. The parts keep their own state, so the buttons reach them through
 * refs.
 */
import { useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { Button } from '@/components'
import { CheckStatus } from '@/constants'
import { AnalystItem, PopModalList } from '@/screens/analysis/components'
import type { AnalystItemHandle } from '@/screens/analysis/components/AnalystItem'
import { Sample } from './Sample'
import { say } from './say'

/**
 * The list takes objects with a `key`, and `confirm` gets such objects back.
 */
const fields = ['Depth', 'Flow', 'Year'].map((key) => ({ key }))

/** What forms of analyses are made of, as forms that are yet to come use it. */
export function AnalysisParts() {
  // Belongs to the first row only. The button below it asks for the text that the row holds at
  // that moment, also when nothing was submitted.
  const angle = useRef<AnalystItemHandle>(null)
  // The type names just the two methods that are called here.
  const several = useRef<{ setVisible(visible: boolean): void; clearMultiSelected(): void }>(null)
  return (
    <>
      <Sample name="AnalystItem: a row that keeps what is typed; disable; whyNot">
        <View style={styles.wide}>
          <AnalystItem
            ref={angle}
            title="Angle"
            value={5}
            rightType="input"
            keyboardType="numeric"
            numberRange="[0, 360]"
            onSubmitEditing={say}
          />
          <AnalystItem title="Street" value="Mill Lane" rightType="input" disable />
          <AnalystItem title="Closed" value={true} disable onChange={say} />
          <AnalystItem title="Closed" value={false} radioStatus={CheckStatus.CHECKED} disable />
          <AnalystItem title="Region" value={false} whyNot="No layers" onChange={say} />
        </View>
        <Button title="getInputText" onPress={() => say(angle.current?.getInputText())} />
      </Sample>
      <Sample name="PopModalList: multi">
        <Button title="PopModalList" onPress={() => several.current?.setVisible(true)} />
        <PopModalList
          ref={several}
          type="multi"
          popData={fields}
          confirmTitle="Take"
          confirm={(items) => {
            // The chosen keys are told first. Then the sample itself closes the list and clears
            // the choice, so that it doesn't carry over to the next opening.
            say(items.map(({ key }) => key))
            several.current?.setVisible(false)
            several.current?.clearMultiSelected()
          }}
        />
      </Sample>
    </>
  )
}

/**
 * Gives the group of rows the full width of its sample.
 */
const styles = StyleSheet.create({ wide: { width: '100%' } })
