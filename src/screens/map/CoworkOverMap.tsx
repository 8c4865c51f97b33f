/*
 * Shows a badge with the number of waiting messages, which leads to their page, and a menu for the
 * one whose callout was touched on the map. The number comes from the store. The touched message
 * takes another way: the engine's listener puts its id into a ref and opens the menu at that spot,
 * and the chosen action hands the id to `CoworkSession`.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { Pressable, StyleSheet, Text } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { PopMenu, type PopMenuHandle } from '@/components'
import { headerHeight } from '@/components/Container/headerHeight'
import { glide } from '@/components/glide'
import { useDevice } from '@/components/useDevice'
import { CoworkSession } from '@/conversation'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { useStore } from '@/store'
import { color } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'

export interface NewMessageIconHandle {
  /**
   * Moves only the badge; the menu still opens for a touched callout while the badge is away.
   */
  setVisible(visible: boolean): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Counts what the others have drawn. */
    NewMessageIcon?: NewMessageIconHandle | null
  }
}

interface CoworkOverMapProps {
  ref?: Ref<NewMessageIconHandle>
  /** The map has a button in its upper left corner. */
  isBesideButton?: boolean
}

/** What the others have drawn: how much of it waits, and what to do with the object that was touched. */
export function CoworkOverMap({ ref, isBesideButton }: CoworkOverMapProps) {
  const count = useStore(({ chat }) => chat.coworkNewMessage)
  const { orientation } = useDevice()
  const [visible, setVisible] = useState(true)
  const menu = useRef<PopMenuHandle>(null)
  // A ref, because nothing drawn depends on it and the actions read it only when one is pressed.
  const touched = useRef(0)
  useImperativeHandle(ref, () => ({ setVisible }), [])
  // Registered once for as long as the component lives. That suffices because the listener uses
  // nothing but refs, which stay the same from render to render.
  useEffect(() => {
    OMap.addMessageCalloutListener(({ messageID, x, y }) => {
      // Has to be set before the menu opens, or an action could go to the message touched earlier.
      touched.current = messageID
      menu.current?.setVisible(true, { x, y })
    })
    return () => OMap.removeMessageCalloutListener()
  }, [])

  const { Friends } = words()
  const actions = [
    { title: Friends.COWORK_UPDATE, action: () => void CoworkSession.update(touched.current) },
    { title: Friends.COWORK_ADD, action: () => void CoworkSession.add(touched.current) },
    { title: Friends.COWORK_IGNORE, action: () => void CoworkSession.ignore(touched.current) },
  ]
  // A hidden badge stays mounted so that it can glide out and back; `inert` keeps it from focus
  // and presses meanwhile. A count of 99 is shown as it is, 100 as "99+".
  return (
    <>
      <Pressable
        role="button"
        inert={!visible}
        onPress={() => NavigationService.navigate('CoworkMessage')}
        style={({ pressed }) => [
          styles.badge,
          glide('transform'),
          {
            top: headerHeight(orientation) + 12,
            left: isBesideButton ? 72 : 12,
            transform: visible ? [] : [{ translateX: -500 }],
          },
          pressed && styles.held,
        ]}
      >
        <Text
          aria-live="polite"
          style={styles.text}
        >{`${Friends.NEW_MESSAGE_SHORT}(${count > 99 ? '99+' : count})`}</Text>
      </Pressable>
      <PopMenu ref={menu} data={actions} hasCancel={false} fixOnPhone={false} />
    </>
  )
}

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    minHeight: 44,
    paddingHorizontal: 14,
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: color.accent,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.35)',
  },
  held: { opacity: 0.8 },
  text: { fontSize: letters(16), fontWeight: '600', color: '#FFFFFF' },
})
