/*
 * Lies over the map during guidance, with the next turn at the top and the remaining distance and
 * the buttons at the bottom. What it draws comes from the report in its props, whose turn number
 * picks icon and wording from the table of turns. useCall makes one sentence out of the same
 * report, for the voice and for screen readers, and holds it until the occasion changes, while the
 * distances on the cards follow each report.
 */
import { useEffect, useRef } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { type GuidanceReport, type GuidanceTrouble, OMap } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { Button } from '@/components/Button/Button'
import { look } from '@/components/look'
import { useBackKey } from '@/components/useBackKey'
import { isAcross, useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { float } from '../map/float'
import { distanceText } from './distanceText'
import './plannedRoute'
import { letters } from '@/platform/letters'
import { turns } from './turns'

/**
 * The back key and the stop button share this, so both end the guidance in the same way.
 */
const stop = () => void OMap.stopGuide()

/** What to do next, in letters that can be read at arm's length, and the button that ends it under the thumb. */
export function GuidanceBar({ report }: { report: GuidanceReport }) {
  const across = isAcross(useDevice())
  useBackKey(true, stop)
  const { turn, toTurn, rest, road, floor, trouble } = report
  // A turn number that the table doesn't know falls back to entry 0, so icon and call can be read
  // without a check.
  const { icon, call } = turns[turn] ?? turns[0]
  // A missing call or road is filtered out before the joining, so no dot is left standing alone.
  const todo = [call && words().Application[goesOn(turn) ? 'TURN_DOOR' : call], road && isolated(road)]
    .filter(Boolean)
    .join(' · ')
  const said = useCall(report, todo)
  // Without a width the cards stretch over the column; the 400 is still capped by their maxWidth
  // on a narrow screen.
  const width = across ? 400 : undefined
  return (
    <View style={styles.screen}>
      <View style={[float.card, styles.next, { width }]}>
        {icon && <Image source={getPublicAssets().navigation[icon]} style={styles.turn} />}
        <View style={styles.texts}>
          <Text style={styles.toTurn}>{distanceText(toTurn)}</Text>
          <Text numberOfLines={2} style={styles.todo}>
            {todo}
          </Text>
          {trouble && <Text style={styles.trouble}>{troubleText(trouble)}</Text>}
        </View>
      </View>
      <Text role="status" aria-live="polite" style={styles.said}>
        {said}
      </Text>
      <View style={[float.card, styles.rest, { width }]}>
        <View style={styles.texts}>
          <Text style={styles.restText}>{`${words().Map_Main_Menu.DISTANCE} ${distanceText(rest)}`}</Text>
          {floor && <Text style={styles.todo}>{floor}</Text>}
        </View>
        <MTBtn
          image={getPublicAssets().common.icon_location}
          aria-label={words().Application.LOCATE}
          onPress={() => void OMap.followGuide()}
          style={styles.locate}
          imageStyle={styles.locateIcon}
        />
        <Button type="RED" title={words().Prompt.STOP} onPress={stop} style={styles.stop} />
      </View>
    </View>
  )
}

/** A leg ends at a door when another one follows it. */
const goesOn = (turn: number): boolean =>
  turns[turn]?.call === 'TURN_ARRIVE' && GLOBAL.NAV_PARAMS?.some(({ hasNaved }) => !hasNaved) === true

function troubleText(trouble: GuidanceTrouble): string {
  const { NO_SIGNAL, ROUGH_POSITIONS, OFF_ROUTE } = words().Application
  const texts = {
    silent: NO_SIGNAL,
    rough: ROUGH_POSITIONS,
    astray: OFF_ROUTE,
    denied: words().Prompt.OPEN_LOCATION,
  }
  return texts[trouble]
}

/** What is said aloud, and read to those who don't see the bar: each turn twice, and whatever goes wrong. */
function useCall({ step, isNear, toTurn, trouble }: GuidanceReport, todo: string): string {
  // A ref and not state: it is compared and replaced during the rendering itself, and must not
  // cause another one.
  const said = useRef({ occasion: '', text: '' })
  // Trouble hides the step: while it lasts, new steps say nothing, and when it ends the step
  // counts as a new occasion and is called again. Step 3 first gives "3 false" and, once near, "3
  // true", which makes the two calls for a turn.
  const occasion = trouble ?? `${step} ${isNear}`
  if (said.current.occasion !== occasion) {
    // The distance is the one at the moment the occasion began. It is left out when the turn is
    // near, where only the instruction matters.
    const text = trouble ? troubleText(trouble) : isNear ? todo : `${distanceText(toTurn)}: ${todo}`
    said.current = { occasion, text }
  }
  const call = said.current
  // Depends on the object and not on its text. Each occasion makes a new object, so two turns in a
  // row with the same wording are both spoken; with the text as the dependency the second would
  // stay silent.
  useEffect(() => void OMap.speakGuide(call.text), [call])
  return call.text
}

/**
 * With box-none, touches between the two cards reach the map below. The spoken text keeps a size
 * of one by one, because display none would hide it from screen readers as well.
 */
const styles = StyleSheet.create({
  screen: {
    position: 'absolute',
    inset: 0,
    padding: 8,
    justifyContent: 'space-between',
    pointerEvents: 'box-none',
  },
  next: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 14, padding: 14 },
  turn: { width: 56, height: 56 },
  texts: { flex: 1 },
  toTurn: { fontSize: letters(32), fontWeight: '700', color: look.ink },
  todo: { fontSize: letters(18), color: look.ink },
  trouble: { paddingTop: 4, fontSize: letters(18), fontWeight: '600', color: look.alarm },
  said: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', opacity: 0 },
  rest: {
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 10,
    paddingStart: 14,
  },
  restText: { fontSize: letters(18), fontWeight: '600', color: look.ink },
  locate: { width: 52, height: 52 },
  locateIcon: { width: 30, height: 30 },
  stop: { minHeight: 52, minWidth: 96 },
})
