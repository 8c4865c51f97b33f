/*
 * Shows the nodes of the animation as rows that can be edited, moved up or deleted. The list read
 * from the engine is the source for all rows: moving and deleting go to `OMap` and the list is
 * then read again, while editing happens on another screen that reports back through a callback. A
 * row only draws its node and calls what it was given. All time bars share one scale, the end of
 * the node that finishes last.
 */
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { type AnimationEntry, OMap, PlotAnimationStartMode } from '@/bridge/EngineBridge'
import { EmptyView, MTBtn, UsualTitle } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { useReadList } from '@/components/useRead'
import { words } from '@/language'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { lookOf } from './kinds'
import { TimeBar } from './TimeBar'
import { timeText } from './timeText'

/** What happens when: the nodes in the order of the play, each with its time. */
export function AnimationNodeListView() {
  // `nodes` stays undefined until a read has answered. The empty view therefore tests for a length
  // of exactly 0, so that it doesn't flash up while the list is still on its way.
  const [nodes, load] = useReadList(() => OMap.getAnimationNodeList(), [])

  const { ANIMATION_NODE_EDIT } = words().Map_Plotting
  // The play ends with the latest end, not with the sum of the durations, since nodes may overlap.
  // Nodes at 0 for 5 seconds and at 3 for 4 seconds give max(0, 5, 7) = 7. The leading 0 keeps an
  // empty list from giving -Infinity.
  const length = Math.max(0, ...(nodes ?? []).map(({ start, durationTime }) => start + durationTime))
  const change = (key: string, work: () => Promise<unknown>) =>
    void GLOBAL.toolBox?.tap(key, async () => {
      // The order matters: reading before the work is done would bring back the old list. If the
      // work fails, the list isn't read again.
      await work()
      await load()
    })
  function edit({ index }: AnimationEntry) {
    NavigationService.navigate('AnimationNodeEditView', {
      headerTitle: ANIMATION_NODE_EDIT,
      index,
      // Called by the edit screen. The list is reloaded because a new time or duration can change
      // the common length and with it the bars of all rows.
      async cb() {
        NavigationService.goBack('AnimationNodeEditView')
        await load()
        Toast.show(words().Prompt.SAVE_SUCCESSFULLY)
      },
    })
  }
  return (
    <View style={styles.panel}>
      <UsualTitle title={ANIMATION_NODE_EDIT} titleStyle={styles.bold} />
      {nodes?.length === 0 && <EmptyView />}
      <ScrollView role="list" style={styles.list}>
        {nodes?.map((node) => (
          <NodeRow
            key={node.index}
            node={node}
            length={length}
            edit={() => edit(node)}
            moveUp={() => change(`up ${node.index}`, () => OMap.moveAnimationNode(node.index, true))}
            remove={() =>
              change(`delete ${node.index}`, () => OMap.deleteAnimationNode(node.name, node.index))
            }
          />
        ))}
      </ScrollView>
    </View>
  )
}

interface NodeRowProps {
  node: AnimationEntry
  /** Of the whole play. */
  length: number
  edit(): void
  moveUp(): void
  remove(): void
}

function NodeRow({ node, length, edit, moveUp, remove }: NodeRowProps) {
  // `start` and `durationTime` are in seconds, and the end is derived from them: 3 and 4 are shown
  // as the span from 3 to 7. For a node whose object is gone the deletion notice takes the place
  // of that text, but the bar and the buttons stay, so it can still be removed.
  const { name, index, animationType, startMode, start, durationTime, isGone } = node
  const { Application, Map_Plotting, Map_Main_Menu, Profile } = words()
  const small = { fontSize: size.fontSize.fontSizeSm }
  const time = isolated(`${timeText(start)} – ${timeText(start + durationTime)}`)
  const onTap = startMode === PlotAnimationStartMode.POINT_START
  return (
    <ListRow role="listitem" style={styles.row}>
      <Image source={lookOf(animationType).image} style={styles.kind} />
      <View style={styles.texts}>
        <Text numberOfLines={2} style={[styles.name, { fontSize: size.fontSize.fontSizeMd }]}>
          {isolated(name)}
        </Text>
        {isGone ? (
          <Text style={[styles.gone, small]}>{Application.OBJECT_DELETED}</Text>
        ) : (
          <Text style={[styles.time, small]}>
            {onTap ? `${time} · ${Map_Plotting.PLOTTING_ANIMATION_CLICK_START}` : time}
          </Text>
        )}
        <TimeBar start={start} duration={durationTime} length={length} />
      </View>
      {index > 0 ? (
        <MTBtn
          aria-label={`${Profile.MOVE_UP}: ${name}`}
          image={getPublicAssets().mapTools.icon_arrow_up}
          onPress={moveUp}
          style={styles.button}
          imageStyle={styles.icon}
        />
      ) : (
        <View style={styles.button} />
      )}
      <MTBtn
        aria-label={`${Map_Main_Menu.EDIT}: ${name}`}
        image={getThemeAssets().publicAssets.icon_edit}
        onPress={edit}
        style={styles.button}
        imageStyle={styles.icon}
      />
      <MTBtn
        aria-label={`${Map_Main_Menu.EDIT_DELETE}: ${name}`}
        image={getPublicAssets().common.icon_delete_black}
        onPress={remove}
        style={styles.button}
        imageStyle={styles.icon}
      />
    </ListRow>
  )
}

/**
 * `button` also sizes the blank view that stands in for the up arrow in the first row, which keeps
 * the edit and delete buttons of all rows in line.
 */
const styles = StyleSheet.create({
  panel: { flex: 1 },
  bold: { fontWeight: '700' },
  list: { flex: 1 },
  row: { minHeight: 64, gap: 0, paddingStart: 12, paddingEnd: 0 },
  kind: { width: 28, height: 28 },
  texts: { flex: 1, minWidth: 0, gap: 3, paddingHorizontal: 10 },
  name: { color: look.ink, textAlign: 'left' },
  time: { color: look.quiet, textAlign: 'left' },
  gone: { color: look.alarm, textAlign: 'left' },
  button: { width: 44, height: 48, alignItems: 'center', justifyContent: 'center', borderRadius: 8 },
  icon: { width: 24, height: 24 },
})
