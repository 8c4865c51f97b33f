/*
 * Lists the maps of a workspace by name and opens the pressed one in the map object that is
 * already in use. A press first goes through askToSave, and change runs only when that calls its
 * callback. Then the present map is closed, the other opened under the same object, the caller
 * told and the page left. If the opening fails, the earlier map is opened again and the page
 * stays.
 */
import { useRef, useState } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import type { Map as OpenMap, Workspace } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, ListSeparator } from '@/components'
import { look } from '@/components/look'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { oneAtATime } from '@/platform/oneAtATime'
import { askToSave } from '@/screens/map/saveOrLeave'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'

export interface MapRow {
  /** The map's name. */
  key: string
  /**
   * The map's place in the workspace's list.
   */
  num: number
  /**
   * The map now open, the same object in each row, and not the one that key names.
   */
  map: OpenMap
}

/** Opens another map of the workspace in place of the present one. */
export function MapChange({ workspace, map, cb }: { workspace: Workspace; map: OpenMap; cb?(): void }) {
  const { Workspace_Pages } = words()
  const frame = useRef<ContainerHandle>(null)
  const [once] = useState(oneAtATime)

  const [rows = []] = useRead(
    () =>
      whileLoading(frame, async (): Promise<MapRow[]> => {
        // The props are checked despite their types; without both there is nothing to list.
        if (!workspace || !map) return []
        const maps = await workspace.getMaps()
        const count = (await maps?.getCount()) ?? 0
        // A count of 3 asks for places 0, 1 and 2 at once; Promise.all keeps the answers in that
        // order.
        const names = await Promise.all(Array.from({ length: count }, (_, num) => maps?.get(num)))
        // A place without a name is dropped but the others keep their numbers: names at 0 and 2
        // give num 0 and 2.
        return names.flatMap((key, num) => (key === undefined ? [] : [{ key, num, map }]))
      }),
    [workspace, map],
  )

  async function change({ key }: MapRow) {
    // The name must be read before the map is closed, as it is the way back if the other map won't
    // open.
    const before = await map?.getName()
    await map?.close()
    if ((await map?.open(key)) !== true) {
      // Nobody is left without a map.
      if (before) await map?.open(before)
      return Toast.show(Workspace_Pages.MAP_NOT_CHANGED)
    }
    await map?.refresh()
    // The caller hears of the change while this page is still there, before going back.
    cb?.()
    NavigationService.goBack('MapChange')
    Toast.show(Workspace_Pages.MAP_CHANGED)
  }
  return (
    <Container ref={frame} headerProps={{ title: Workspace_Pages.CHANGE_MAP }}>
      <ScrollView>
        {rows.map((row) => (
          <View key={row.key}>
            <MapListItem data={row} onPress={() => void askToSave(() => once(() => change(row)))} />
            <ListSeparator />
          </View>
        ))}
      </ScrollView>
    </Container>
  )
}

/**
 * Hands the whole row to onPress, so a caller can use more of it than the name shown.
 */
export function MapListItem({ data, onPress }: { data: MapRow; onPress?: (row: MapRow) => void }) {
  return (
    <Pressable
      role="button"
      onPress={() => onPress?.(data)}
      style={({ pressed }) => [styles.row, pressed && styles.held]}
    >
      <Text style={styles.name}>{data.key}</Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  row: { minHeight: 48, paddingHorizontal: 25, justifyContent: 'center' },
  held: { backgroundColor: look.held },
  name: { fontSize: letters(20), color: look.ink, textAlign: 'left' },
})
