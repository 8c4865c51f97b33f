/*
 * Searches a layer's attributes, or only those of its selected objects, for a word and shows the
 * hits in an editable table. Each submitted word opens the same AttributeRows with a new source,
 * and the page follows its state. Until there are hits, a notice stands in place of the table.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { getPublicAssets } from '@/assets'
import {
  Container,
  type ContainerHandle,
  InfoView,
  SearchBar,
  type SearchBarHandle,
  searchBarInHeader,
} from '@/components'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { LayerUtils } from '../LayerUtils'
import { AttributeRows, type RowSource } from '../table/AttributeRows'
import { LayerAttributeTable } from '../table/LayerAttributeTable'
import { tellFault } from './tellFault'
import { writeEdit } from './writeEdit'

interface LayerAttributeSearchProps {
  layerPath: string
  /** Only among the selected objects. */
  isSelection: boolean
}

/** Finds rows of a layer's table by a word in any of their fields. */
export function LayerAttributeSearch({ layerPath, isSelection }: LayerAttributeSearchProps) {
  const frame = useRef<ContainerHandle>(null)
  const field = useRef<SearchBarHandle>(null)
  // The word is bound into the source, so pages loaded later belong to the same search as the
  // first one.
  const hitsFor = (key: string): RowSource => ({
    page: (table, page, size, mode) =>
      isSelection
        ? LayerUtils.searchSelectionAttribute(table, layerPath, key, page, size, mode)
        : LayerUtils.searchLayerAttribute(table, layerPath, { key }, page, size, mode),
  })
  // The empty word is only a start value: nothing is loaded until a search opens the rows.
  const [rows] = useState(() => new AttributeRows(hitsFor(''), tellFault))
  const state = useSyncExternalStore(rows.subscribe, rows.getState)
  // Puts the cursor into the search bar once, when the page appears.
  useEffect(() => field.current?.focus(), [])

  const { Prompt } = words()
  async function search(key: string) {
    // An empty word is ignored, and the hits of the last search stay on show.
    if (!layerPath || !key) return
    await whileLoading(frame, () => rows.open(hitsFor(key)), Prompt.SEARCHING)
  }
  return (
    <Container
      ref={frame}
      showFullInMap
      headerProps={{
        headerCenter: (
          <SearchBar
            ref={field}
            placeholder={Prompt.ENTER_KEY_WORDS}
            onSubmitEditing={(key) => void search(key)}
            style={searchBarInHeader}
          />
        ),
      }}
    >
      {state.total > 0 ? (
        <LayerAttributeTable
          aria-label={Prompt.SEARCHING}
          rows={rows}
          state={state}
          changeAction={(edit) => void writeEdit(rows, layerPath, edit)}
        />
      ) : (
        <InfoView image={getPublicAssets().attribute.info_no_attribute} title={Prompt.NO_SEARCH_RESULTS} />
      )}
    </Container>
  )
}
