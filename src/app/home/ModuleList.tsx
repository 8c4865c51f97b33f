/*
 * Lays out the tiles of Home as rows to scroll down on an upright device, and as columns to scroll
 * sideways on one held across. The modules of the store become launchers in the current language,
 * tileLayout groups them, and one shared function turns each launcher into a ModuleItem. Sizes are
 * worked out first, because the wide tile, the rows and the columns are all multiples of the same
 * width, height and gap. A tap goes to openModule, which may hand a sample offer back through
 * onOffer.
 */
import { ScrollView, StyleSheet, View } from 'react-native'
import { barWidth } from '@/components/MainTabBar/TabBar'
import { isAcross, useDevice } from '@/components/useDevice'
import { ChunkType } from '@/constants/ChunkType'
import { letters } from '@/platform/letters'
import { useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { scaleSize } from '@/utils/screen'
import { takesPackages } from '../applets/packageKey'
import type { Chunk } from '../mapModules/Chunk'
import { AppletAdd } from '../mapModules/configurations'
import type { Module } from '../mapModules/Module'
import type { SampleOffer } from '../samples/sampleData'
import { ModuleItem } from './ModuleItem'
import { openModule } from './openModule'
import { TileSizes } from './TileSizes'
import { columnsOfTiles, rowsOfTiles } from './tileLayout'

/** The least height of a tile whose title of two lines leaves the picture free, in layout units. */
const belowPicture = 72 + letters(40)

/** The tiles of Home, one for each map module. */
export function ModuleList({ onOffer }: { onOffer(sample: SampleOffer): void }) {
  const modules = useStore(({ mapModules }) => mapModules.modules) as Module[]
  // While this list is undefined, all tiles but the one for adding applets count as new.
  const seen = useStore(({ appConfig }) => appConfig.oldMapModules)
  const downloads = useStore(({ down }) => down.downloads)
  const language = useStore(({ setting }) => setting.language)
  const device = useDevice()
  const across = isAcross(device)

  // The tile for adding applets is appended unless it is already the last, and the filter below
  // takes it out again where packages can't be taken.
  const all = modules.map((module) => module.getChunk(language))
  if (all.at(-1)?.key !== ChunkType.APPLET_ADD) all.push(new AppletAdd().getChunk(language))
  const chunks = all.filter(({ key }) => key !== ChunkType.APPLET_ADD || takesPackages())

  const inset = scaleSize(GLOBAL.isPad ? 88 : 28)
  const gap = TileSizes.getItemGap()
  const usualHeight = TileSizes.getItemHeight(device.orientation, GLOBAL.isPad)
  // Only upright tiles are raised to the least height; across, the usual height holds even if it
  // is smaller.
  const height = across ? usualHeight : Math.max(belowPicture, usualHeight)
  const usual = TileSizes.getItemWidth(device.orientation, GLOBAL.isPad)
  // Grouped before the width is known, as the number of columns decides it. One is added to that
  // number below because the column with the wide tile takes the room of two.
  const columns = across ? columnsOfTiles(chunks) : []
  const width = across
    ? fitted(usual, gap, columns.length + 1, device.width - inset)
    : Math.min(usual, device.width / 2 - scaleSize(20) - gap)

  const tile = (chunk: Chunk) => {
    // The wide tile spans two usual ones and the gap between them: with width 100 and gap 20 it is
    // 220, and its area of 240 equals two areas of 120.
    const isStar = chunk.key === ChunkType.MAP_AR
    return (
      <ModuleItem
        key={chunk.key}
        item={chunk}
        width={isStar ? 2 * width + gap : width}
        height={height}
        gap={gap}
        isStar={isStar}
        isNew={chunk.key !== ChunkType.APPLET_ADD && !seen?.includes(chunk.key)}
        download={downloads.find(({ params }) => params.module === chunk.key)}
        onPress={() =>
          openModule(chunk, modules, onOffer).catch((error) =>
            console.warn(`${chunk.key} can't be opened: ${error}`),
          )
        }
      />
    )
  }

  // The fixed width of two tiles keeps a last tile that stands alone at the left, instead of in
  // the middle of the screen.
  if (!across)
    return (
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.rows}>
        {rowsOfTiles(chunks).map((row) => (
          <View key={row[0]!.key} style={[styles.row, { width: 2 * (width + gap) }]}>
            {row.map(tile)}
          </View>
        ))}
      </ScrollView>
    )
  // The fixed height of two entries keeps the upper one in its place when the lower one is empty.
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={[styles.columns, { paddingLeft: inset }]}
    >
      {columns.map((column) => (
        <View key={column[0]![0]!.key} style={{ height: 2 * (height + gap) }}>
          {column.map((entry) => (
            <View key={entry[0]?.key} style={styles.row}>
              {entry.map(tile)}
            </View>
          ))}
        </View>
      ))}
    </ScrollView>
  )
}

/** Tiles that nearly fit are made a little narrower, so that nobody has to scroll for the last ones. */
function fitted(width: number, gap: number, count: number, room: number): number {
  // If the bar takes 80, a room of 800 with gap 20 and count 5 gives 700 / 5 - 20 = 120 for each
  // tile.
  const fitting = (room - gap - barWidth()) / count - gap
  // Tiles give up less than a quarter of their width. A usual 150 becomes 120, but with count 6
  // only about 97 would fit, below the limit of 112.5, so 150 stays and the list scrolls.
  return fitting > width * 0.75 ? Math.min(width, fitting) : width
}

const styles = StyleSheet.create({
  rows: { alignItems: 'center', paddingVertical: 8 },
  row: { flexDirection: 'row' },
  columns: { flexGrow: 1, alignItems: 'center' },
})
