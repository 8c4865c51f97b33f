/*
 * Shows both ends of the planned route in a bar at the top, from where either can be chosen anew
 * or the whole route given up. Its visibility is the only state kept here and is set through the
 * handle behind ref; the names are read from GLOBAL while rendering. The back key, the back button
 * and the handle share one close.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { look } from '@/components/look'
import { useBackKey } from '@/components/useBackKey'
import { isAcross, useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { giveUpRoute, showRoute } from './guidance'
import { pickRouteEnd } from './pickRouteEnd'
import { setRouteEnd } from './plannedRoute'
import { RouteEnd } from './RouteEnd'

export interface RouteHeadHandle {
  readonly state: { show: boolean }
  setVisible(show: boolean): void
  /** Gives the route up. */
  close(): Promise<void>
  /** The next tap on the map says where the route begins, or ends. */
  _onSelectPointPress(isStart: boolean): Promise<void>
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    NAVIGATIONSTARTHEAD?: RouteHeadHandle | null
  }
}

/** Where the route begins and ends. Either can be picked anew, and the whole be given up. */
export function NavigationStartHead({ ref }: { ref?: Ref<RouteHeadHandle> }) {
  const [show, setVisible] = useState(false)
  // Rebuilt only when show changes, the one value of a render that it copies. setVisible stays the
  // same for the life of the component, and the other two functions belong to the module.
  useImperativeHandle(ref, () => ({ state: { show }, setVisible, close, _onSelectPointPress: pickAnew }), [
    show,
  ])
  const across = isAcross(useDevice())
  // Called even while the bar is hidden, since a hook may not be skipped; show goes in as an
  // argument instead.
  useBackKey(show, () => void close())
  if (!show) return null
  const { START_POINT, END_POINT } = words().Map_Main_Menu
  return (
    <View style={[styles.head, { width: across ? '50%' : '100%' }]}>
      <MTBtn
        image={getPublicAssets().common.icon_back}
        aria-label={words().Application.PAGE_BACK}
        onPress={() => void close()}
        style={styles.back}
        imageStyle={styles.icon}
      />
      <View style={styles.ends}>
        <RouteEnd isStart label={START_POINT} name={GLOBAL.STARTNAME} onPress={() => void pickAnew(true)} />
        <View style={styles.line} />
        <RouteEnd
          isStart={false}
          label={END_POINT}
          name={GLOBAL.ENDNAME}
          onPress={() => void pickAnew(false)}
        />
      </View>
    </View>
  )
}

/**
 * If clearing the layer fails, the route isn't given up, because giveUpRoute is reached only after
 * it.
 */
async function close(): Promise<void> {
  await OMap.clearTrackingLayer()
  await giveUpRoute()
}

/** The next tap on the map says where the route begins, or ends. */
async function pickAnew(isStart: boolean): Promise<void> {
  // These three calls run before the first await, so the old route is hidden and picking has begun
  // before the map is cleared.
  showRoute(false)
  // The empty object carries no place, name or floor for this end. The other end isn't touched.
  setRouteEnd(isStart, {})
  pickRouteEnd(isStart, false)
  await OMap.clearTrackingLayer()
  await OMap.clearPoint()
}

const styles = StyleSheet.create({
  head: {
    position: 'absolute',
    top: 0,
    left: 0,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: look.surface,
    boxShadow: '0 1px 8px rgba(0, 0, 0, 0.35)',
  },
  back: { width: 52, height: 52 },
  icon: { width: 30, height: 30 },
  ends: { flex: 1 },
  line: { height: 1, backgroundColor: look.line },
})
