/*
 * Puts a reading's state around rows made by the caller: a bar for the first load, an indicator at
 * the end for further ones, and a line of text for failure, emptiness or the end. It keeps no
 * state of its own; pulling down calls reload, and coming near the end calls loadMore.
 */
import type { ReactNode } from 'react'
import { ScrollView, StyleSheet, Text } from 'react-native'
import { NearEnd } from '@/components/List/NearEnd'
import { look } from '@/components/look'
import { IndicatorLoading } from '@/components/Progress/IndicatorLoading'
import { LoadingBar } from '@/components/Progress/LoadingBar'
import { RefreshControl } from '@/components/RefreshControl'
import { words } from '@/language'
import { size } from '@/styles'

interface PublicListProps {
  isLoading?: 'first' | 'further'
  /** All there is stands in the list. */
  isWhole: boolean
  hasFailed: boolean
  reload: () => Promise<void>
  /**
   * The mark that calls this is absent while loading and after a failure, so scrolling does not
   * repeat a failed request. Its key is the number of rows, which mounts it afresh once more have
   * come.
   */
  loadMore: () => Promise<void>
  children: ReactNode[]
}

/** A list that grows at its end, and says how it stands with it. */
export function PublicList({ isLoading, isWhole, hasFailed, reload, loadMore, children }: PublicListProps) {
  const { Find, Prompt } = words()
  const isEmpty = children.length === 0
  // Failure outranks emptiness, and an empty list says nothing while it still loads.
  const state = hasFailed ? Find.NETWORK_ERROR : isEmpty && !isLoading ? Find.NO_DATA : ''
  const line = (text: string) => (
    <Text style={[styles.line, { fontSize: size.fontSize.fontSizeLg }]}>{text}</Text>
  )
  return (
    <>
      {isLoading === 'first' && <LoadingBar />}
      <ScrollView refreshControl={<RefreshControl onRefresh={reload} />}>
        {state !== '' && line(state)}
        {children}
        {isLoading === 'further' && <IndicatorLoading title={Prompt.LOADING} />}
        {!isLoading && !isWhole && !hasFailed && <NearEnd key={children.length} onReach={loadMore} />}
        {!isLoading && !isEmpty && isWhole && line(Find.NO_MORE_DATA)}
      </ScrollView>
    </>
  )
}

const styles = StyleSheet.create({
  line: { padding: 20, color: look.quiet, textAlign: 'center' },
})
