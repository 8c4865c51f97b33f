/*
 * Collects the settings for a new animation node of one plot symbol and hands them to the caller,
 * which makes the node. The settings live in `wishes`, and `change` is the way to alter them. A
 * way is tapped on the map outside this panel, so `enterWay` takes the wishes along and a newly
 * mounted panel picks them up from `GLOBAL.animationWayData`. Saving leaves the panel, while
 * continuing keeps it open for a further node; `isMade` ties the two together, so that saving
 * right after continuing doesn't make the same node twice.
 */
import { useRef, useState } from 'react'
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { type AnimationCreateInfo, OMap, PlotAnimationKind } from '@/bridge/EngineBridge'
import { ChoiceList, TextBtn, UsualTitle } from '@/components'
import { arrowKeys } from '@/components/arrowKeys'
import { look } from '@/components/look'
import { SettingRow } from '@/components/Row/SettingRow'
import { useDevice } from '@/components/useDevice'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { type Kind, kindsOf, lookOf, startModes } from './kinds'
import { NumberRow } from './NumberRow'

/** What the panel knows of a new node. */
export type NodeWishes = Omit<AnimationCreateInfo, 'geoId' | 'layerName' | 'name'>

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** The wishes for a new node while its way is being tapped on the map. */
    animationWayData?: NodeWishes | null
  }
}

export interface PlotAnimationViewProps {
  layerName: string
  geoId: number
  /** Nothing is made without a kind. */
  create(wishes: NodeWishes): Promise<void>
  /** Back to the bar over the map. */
  leave(): Promise<void>
  /**
   * Gets the current wishes, because the state of this panel doesn't outlive its unmounting.
   */
  enterWay(wishes: NodeWishes): Promise<void>
}

/**
 * Mode -1 stands for no kind chosen, so no cell is marked at first. All new panels start from this
 * one object, so it must not be changed in place; `change` spreads it into a copy.
 */
const fresh: NodeWishes = { animationMode: -1, startTime: 0, durationTime: 5, startMode: 1, wayPoints: [] }

/** Asks how a plot symbol is to be animated: kind, times, and what starts it. */
export function PlotAnimationView({ layerName, geoId, create, leave, enterWay }: PlotAnimationViewProps) {
  // Read only when the panel mounts: wishes left over from tapping a way come first, else the
  // defaults. Writing to the global later doesn't reach a panel that is already open.
  const [wishes, setWishes] = useState<NodeWishes>(() => GLOBAL.animationWayData ?? fresh)
  // The type decides which kinds are offered. For a type without an entry in `kindsOf` the group
  // stays empty.
  const [type = -1] = useRead(() => OMap.getGeometryTypeById(layerName, geoId), [layerName, geoId])
  // Indexed by kind: `counts[2]` is the number of nodes of kind 2, and a missing entry counts as
  // 0.
  const [counts = [], countAgain] = useRead(
    () => OMap.getGeoAnimationTypes(geoId, layerName),
    [layerName, geoId],
  )
  const scroll = useRef<ScrollView>(null)
  /** What the panel shows is a node already. */
  const isMade = useRef(false)

  // Any change makes the panel differ from the node made last, so saving has to create one again.
  // The updater works on the latest state, so two changes in a row both count.
  const change = (changes: Partial<NodeWishes>) => {
    isMade.current = false
    setWishes((last) => ({ ...last, ...changes }))
  }
  const isWay = wishes.animationMode === PlotAnimationKind.WAY
  const tap = (key: string, work: () => Promise<void>) => void GLOBAL.toolBox?.tap(key, work)
  /** A way without points would lead nowhere: they are asked for first. */
  const make = (then: () => unknown) => async () => {
    // Stops here without creating anything or calling `then`. Once the points are set, the user
    // has to press save or continue again.
    if (isWay && wishes.wayPoints.length === 0) return enterWay(wishes)
    await create(wishes)
    // Cleared only after `create` has succeeded, so a failure leaves the stored wishes in place.
    // If they stayed after success, the next panel would open with the settings of this node.
    GLOBAL.animationWayData = null
    await then()
  }
  // Only saving looks at `isMade`. Continuing doesn't, so pressing it twice makes two nodes with
  // the same settings, unless the kind is a way, whose points are gone after the first.
  const save = () => (isMade.current ? leave() : make(leave)())
  async function goOn() {
    // The next way needs points of its own; kind, times and start mode are kept for it. This has
    // to come before the flag is set, because `change` resets `isMade` to false.
    change({ wayPoints: [] })
    isMade.current = true
    // The node just made raises the number on its kind's cell, which is the visible sign that it
    // was added.
    await countAgain()
    scroll.current?.scrollTo({ y: 0 })
  }

  const texts = words().Map_Plotting
  const number = (title: string, key: 'startTime' | 'durationTime') => (
    <NumberRow title={title} value={wishes[key]} onChange={(value) => change({ [key]: value })} />
  )
  return (
    <View style={styles.panel}>
      <View style={styles.header}>
        <TextBtn btnText={words().Map_Settings.CANCEL} btnClick={() => tap('leave', leave)} />
        <TextBtn btnText={texts.PLOTTING_ANIMATION_SAVE} btnClick={() => tap('save', save)} />
      </View>
      <ScrollView ref={scroll} style={styles.body} keyboardShouldPersistTaps="handled">
        <UsualTitle title={texts.PLOTTING_ANIMATION_MODE} />
        <View
          role="radiogroup"
          aria-label={texts.PLOTTING_ANIMATION_MODE}
          onKeyDown={(event) => arrowKeys(event, '[role="radio"]')?.click()}
          style={styles.kinds}
        >
          {kindsOf[type]?.map((kind) => (
            <KindCell
              key={kind}
              kind={kind}
              count={counts[kind] ?? 0}
              isChosen={kind === wishes.animationMode}
              onPress={() => change({ animationMode: kind })}
            />
          ))}
        </View>
        {isWay && (
          <SettingRow
            title={texts.PLOTTING_ANIMATION_WAY_SET}
            value={String(wishes.wayPoints.length)}
            withArrow
            onPress={() => tap('way', () => enterWay(wishes))}
          />
        )}
        <UsualTitle title={texts.PLOTTING_ANIMATION_OPERATION} />
        {number(texts.PLOTTING_ANIMATION_START_TIME, 'startTime')}
        {number(texts.PLOTTING_ANIMATION_DURATION, 'durationTime')}
        <UsualTitle title={texts.PLOTTING_ANIMATION_START_MODE} />
        <ChoiceList
          title={texts.PLOTTING_ANIMATION_START_MODE}
          choices={startModes.map(([mode, text]) => ({ key: String(mode), title: texts[text] }))}
          chosen={String(wishes.startMode)}
          onChoose={(mode) => change({ startMode: Number(mode) })}
        />
        <SettingRow
          icon={getPublicAssets().plot.plot_add}
          title={texts.PLOTTING_ANIMATION_CONTINUE}
          withArrow={false}
          onPress={() => tap('continue', make(goOn))}
        />
      </ScrollView>
    </View>
  )
}

interface KindCellProps {
  kind: Kind
  /** How many nodes of it the symbol has. */
  count: number
  isChosen: boolean
  onPress(): void
}

/**
 * The count is a badge in the corner, shown only above 0. As `aria-label` holds just the title,
 * the count is passed on separately as the description.
 */
function KindCell({ kind, count, isChosen, onPress }: KindCellProps) {
  const { title, image } = lookOf(kind)
  // "Clignotement" fits into a quarter of a narrow phone.
  const { width, height } = useDevice()
  // The shorter side is used, so turning the device doesn't change the size. At 320 units the
  // limit is 320 / 34, about 9.4; a wide screen ends at the usual small size.
  const fontSize = Math.min(size.fontSize.fontSizeSm, Math.min(width, height) / 34)
  return (
    <Pressable
      role="radio"
      aria-checked={isChosen}
      aria-label={title}
      aria-description={count > 0 ? String(count) : undefined}
      onPress={onPress}
      style={({ pressed }) => [styles.kind, (isChosen || pressed) && styles.chosen]}
    >
      <Image source={image} style={styles.icon} />
      <Text numberOfLines={2} style={[styles.title, { fontSize }]}>
        {title}
      </Text>
      {count > 0 && <Text style={styles.count}>{count}</Text>}
    </Pressable>
  )
}

/**
 * A width of 25% places four kinds in a row and wraps the rest. The badge is positioned absolutely
 * so that it doesn't push the image and title aside.
 */
const styles = StyleSheet.create({
  panel: { flex: 1 },
  header: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  body: { flex: 1 },
  kinds: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: 8 },
  kind: {
    width: '25%',
    minHeight: 76,
    paddingVertical: 8,
    paddingHorizontal: 2,
    alignItems: 'center',
    borderRadius: 8,
  },
  chosen: { backgroundColor: look.held },
  icon: { width: 32, height: 32 },
  title: { color: look.ink, textAlign: 'center' },
  count: {
    position: 'absolute',
    top: 4,
    end: '20%',
    minWidth: 18,
    height: 18,
    paddingHorizontal: 4,
    borderRadius: 9,
    overflow: 'hidden',
    backgroundColor: '#D32F2F',
    color: '#FFFFFF',
    fontSize: letters(12),
    lineHeight: letters(18),
    textAlign: 'center',
  },
})
