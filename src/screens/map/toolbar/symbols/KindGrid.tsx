/*
 * Shows kinds as a scrolling grid of pressable cells, each with a picture from the caller, a title
 * and, when asked, a code. The grid keeps no choice of its own: the caller supplies the kinds, and
 * a tap hands the whole item back through onPress. With nothing to show, NoSymbols takes its
 * place.
 */
import type { ReactNode } from 'react'
import { Pressable, StyleSheet, Text } from 'react-native'
import { TableList } from '@/components'
import { look } from '@/components/look'
import { isSmallPhone, useDevice } from '@/components/useDevice'
import { size } from '@/styles'
import { NoSymbols } from './NoSymbols'

export interface Kind {
  code?: string
  name?: string
}

interface Props<Item extends Kind> {
  kinds: readonly Item[]
  renderPicture(kind: Item): ReactNode
  /** What users call it; its name when absent. */
  titleOf?(kind: Item): string | undefined
  /**
   * Adds a line with the code below the title; a kind without a code leaves that line blank.
   */
  showsCode?: boolean
  /** Those used last. */
  isRecent: boolean
  onPress(kind: Item): void
}

/** Kinds to choose from, three in a row, or two where their names have no room. */
export function KindGrid<Item extends Kind>({
  kinds,
  renderPicture,
  titleOf = ({ name }) => name,
  showsCode,
  isRecent,
  onPress,
}: Props<Item>) {
  // The hook stays above the early return, since React needs the same hooks in the same order at
  // every render, whether or not there are kinds.
  const isSmall = isSmallPhone(useDevice())
  if (kinds.length === 0) return <NoSymbols isRecent={isRecent} />
  return (
    <TableList
      data={kinds}
      column={isSmall ? 2 : 3}
      type="scrollTable"
      renderCell={({ item }) => (
        <Pressable
          role="button"
          aria-label={titleOf(item)}
          onPress={() => onPress(item)}
          style={({ pressed }) => [styles.cell, pressed && styles.held]}
        >
          {renderPicture(item)}
          <Text numberOfLines={2} style={[styles.name, { fontSize: size.fontSize.fontSizeSm }]}>
            {titleOf(item)}
          </Text>
          {showsCode && (
            <Text numberOfLines={1} style={[styles.code, { fontSize: size.fontSize.fontSizeXs }]}>
              {item.code}
            </Text>
          )}
        </Pressable>
      )}
    />
  )
}

const styles = StyleSheet.create({
  cell: { minHeight: 96, gap: 4, padding: 6, alignItems: 'center', justifyContent: 'center' },
  held: { backgroundColor: look.held },
  name: { textAlign: 'center', color: look.ink },
  code: { color: look.quiet },
})
