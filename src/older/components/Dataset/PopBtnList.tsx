import { useState } from 'react'
import { ScrollView, StyleSheet } from 'react-native'
import { PopBtn } from './PopBtn'

export interface PopBtnRecord {
  /** The title; no two in a list are the same. */
  key: string
  selectable?: boolean
  /** Calls back with true to have its button marked as the chosen one. */
  action?: (tapped: { data: PopBtnRecord; callback: (isChosen?: boolean) => void }) => void
  [more: string]: unknown
}

/** A row of things that can be done. It keeps the records that it was made with. */
export function PopBtnList({ data }: { data?: readonly PopBtnRecord[] }) {
  const [records] = useState(data ?? [])
  const [chosen, setChosen] = useState<{ last?: string; shown?: string }>({})

  function choose(key: string, isChosen?: boolean) {
    // Choosing the same once more leaves none chosen.
    if (isChosen) setChosen(({ last }) => ({ last: key, shown: key === last ? undefined : key }))
  }
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.row}>
      {records.map((record) => (
        <PopBtn
          key={record.key}
          title={record.key}
          selectable={record.selectable}
          selected={chosen.shown === record.key}
          btnClick={() =>
            record.action?.({ data: record, callback: (isChosen) => choose(record.key, isChosen) })
          }
        />
      ))}
    </ScrollView>
  )
}

const styles = StyleSheet.create({ row: { paddingHorizontal: 10, paddingVertical: 5, gap: 16 } })
