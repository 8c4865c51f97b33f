/*
 * Shows the entries of olderSymbols as a horizontal strip, each with its picture and its code.
 * Pressing one switches the map control to the CREATEPLOT action and then hands it that code
 * together with the library id. The component holds no state, so the strip does not show which
 * symbol was chosen last.
 */
import { FlatList, Image, Pressable, StyleSheet, Text } from 'react-native'
import { Action } from '@/engine/codes/Action'
import { olderSymbols } from '@/engine/plot/library/olderSymbols'
import type { MapControl } from '../classes'

interface Properties {
  /** Of a loaded plot library. */
  libId?: number
  mapCtr: Pick<MapControl, 'setAction' | 'setPlotSymbol'>
}

/**
 * The second and third parts of an entry become folder and file name below this path; the code is
 * not part of it.
 */
const pictures = `${import.meta.env.BASE_URL}defaults/Data/Plotting/PlotLibData/SymbolIcon/Markers`

/** A strip of plot symbols. After a tap, fingers draw that symbol on the map. */
export function OVPlotView({ libId, mapCtr }: Properties) {
  const choose = async (code: number) => {
    // Awaited, so that the symbol is handed over only after the change of action has finished; if
    // that rejects, no symbol is set.
    await mapCtr.setAction(Action.CREATEPLOT)
    await mapCtr.setPlotSymbol(libId as number, code)
  }
  return (
    <FlatList
      horizontal
      style={styles.strip}
      data={olderSymbols}
      initialNumToRender={olderSymbols.length}
      keyExtractor={([code]) => String(code)}
      renderItem={({ item: [code, group, own] }) => (
        <Pressable
          role="button"
          onPress={() => void choose(code)}
          style={({ pressed }) => [styles.entry, pressed && styles.held]}
        >
          <Image source={{ uri: `${pictures}/${group}/${own}.png` }} style={styles.picture} />
          <Text style={styles.code}>{code}</Text>
        </Pressable>
      )}
    />
  )
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0 },
  entry: {
    width: 85,
    height: 85,
    padding: 5,
    margin: 3,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 5,
    borderColor: '#CCC',
    backgroundColor: '#F6F6F6',
  },
  held: { backgroundColor: 'red' },
  picture: { width: 45, height: 45 },
  code: { marginTop: 5, fontWeight: 'bold' },
})
