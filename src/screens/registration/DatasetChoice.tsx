/*
 * Reads groups of datasets once when the page opens and lets the user tick several of them. The
 * ticks live in LinkageList: `onTick` reports them for the look of the button, and `confirm`
 * fetches them through the ref. Callers supply the list, the texts and what happens next.
 */
import { useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import type { ChosenDatasets } from '@/bridge/EngineBridge'
import {
  Button,
  Container,
  type ContainerHandle,
  EmptyView,
  LinkageList,
  type LinkageListHandle,
  TextBtn,
} from '@/components'
import { useReadList } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { type ChoiceGroup, countOf } from './datasetsToChoose'
import { leaveWizard } from './leaveWizard'

interface DatasetChoiceProps {
  title: string
  /** Of the button that goes on. */
  next: string
  /** Said when nothing is chosen. */
  missing: string
  list: () => Promise<ChoiceGroup[]>
  /**
   * Receives the ticked datasets together with the full groups they were ticked in, so the caller
   * needn't read the list again.
   */
  onConfirm: (chosen: ChosenDatasets[], groups: readonly ChoiceGroup[]) => void
}

/** A page on which datasets of the workspace are ticked. */
export function DatasetChoice({ title, next, missing, list, onConfirm }: DatasetChoiceProps) {
  const frame = useRef<ContainerHandle>(null)
  const choice = useRef<LinkageListHandle>(null)
  // Follows the ticks only to tell the button whether going on makes sense; `confirm` counts for
  // itself.
  const [isReady, setReady] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is ticked is of the list that the page opened with
  const [groups] = useReadList(() => whileLoading(frame, list), [])

  // When the empty view has replaced the list, the ref is null. That counts as nothing chosen and
  // ends in the `missing` message, so `onConfirm` never gets an empty choice.
  function confirm() {
    const chosen = choice.current?.getSelectData() ?? []
    if (countOf(chosen) === 0) Toast.show(missing)
    else onConfirm(chosen, groups ?? [])
  }
  const { Analyst_Labels, Profile } = words()
  return (
    <Container
      ref={frame}
      headerProps={{
        title,
        headerRight: <TextBtn btnText={Profile.LICENSE_EXIT} btnClick={leaveWizard} />,
      }}
    >
      {groups?.length === 0 ? (
        <EmptyView />
      ) : (
        <LinkageList
          ref={choice}
          data={groups ?? []}
          titles={[Analyst_Labels.DATA_SOURCE, Analyst_Labels.DATA_SET]}
          isMultiple
          adjustmentWidth
          onTick={(ticked) => setReady(countOf(ticked) > 0)}
        />
      )}
      <View style={styles.foot}>
        <Button title={next} isReady={isReady} onPress={confirm} style={styles.next} />
      </View>
    </Container>
  )
}

const styles = StyleSheet.create({
  foot: { padding: 12, alignItems: 'center' },
  next: { minWidth: '50%' },
})
