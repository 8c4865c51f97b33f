/*
 * Draws the opening page: a header with two buttons, the list of modules, a readiness line and the
 * dialogs that belong to them. Both header buttons share one PopMenu; side decides whether it
 * lists the account's entries or the main ones. On Android the back action opens that same menu. A
 * sample offered by the module list is held here until its dialog closes. Leaving the application
 * and logging out each pass through a question first, and a failed exit is reported to the user.
 */
import { useEffect, useRef, useState } from 'react'
import { type GestureResponderEvent, Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import {
  Container,
  Dialog,
  type DialogHandle,
  MainTabBar,
  PopMenu,
  type PopMenuHandle,
  SimpleDialog,
  type SimpleDialogHandle,
} from '@/components'
import { Message } from '@/components/Dialog/Message'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { platform } from '@/platform/platform'
import { useIsAsking } from '@/screens/map/unfinished/asking'
import { logOut, removeBackAction, setBackAction, store, useStore } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageFocus } from '@/utils/navigation/page'
import { toPage } from '@/utils/navigation/toPage'
import { scaleSize } from '@/utils/screen'
import { hasTeamService } from '@/utils/teamService'
import { tellFailure } from '@/utils/whyFailed'
import { exitApplication } from '../exitApplication'
import type { SampleOffer } from '../samples/sampleData'
import { ModuleList } from './ModuleList'
import { takeNextTap } from './openModule'
import { ReadinessLine } from './ReadinessLine'
import { SampleDialog } from './SampleDialog'

/** Left, right and top, in design units. */
const margins = { pad: [88, 72, 64], phone: [28, 24, 10], upright: [40, 40, 50] } as const

/** In layout units: below it a tablet's margin above the header would push the tiles out of the window. */
const roomy = 640

/** The page that the application opens on: the map modules, the account and the main menu. */
export function Home() {
  const name = useStore(({ appConfig }) => appConfig.name)
  // In another language every text here is another one.
  useStore(({ setting }) => setting.language)
  // True while no latest map is recorded for any key. The selector returns a boolean, so changes
  // inside latestMap matter here only when it turns from empty to filled or back.
  const isNew = useStore(({ map }) => Object.keys(map.latestMap).length === 0)
  const device = useDevice()
  const across = isAcross(device)
  const [side, setSide] = useState<'account' | 'main'>('main')
  const isAsking = useIsAsking()
  // Kept while another question is being asked: isAsking merely withholds the dialog, which
  // appears once that ends. Closing it clears the offer.
  const [offer, setOffer] = useState<SampleOffer>()
  const menu = useRef<PopMenuHandle>(null)
  const menuButton = useRef<View>(null)
  const exit = useRef<DialogHandle>(null)
  const question = useRef<SimpleDialogHandle>(null)
  usePageFocus(takeNextTap)

  // The side is set together with the opening, so the menu takes its entries from the function
  // that belongs to the pressed button.
  const open = (which: typeof side, point: { x: number; y: number }) => {
    setSide(which)
    menu.current?.setVisible(true, point)
  }
  const openAt =
    (which: typeof side) =>
    ({ nativeEvent }: GestureResponderEvent) =>
      open(which, { x: nativeEvent.pageX, y: nativeEvent.pageY })

  // Registers the back action under the key 'Home' and removes it by the same key on unmounting;
  // the two keys must stay equal, or the action would outlive the page. The empty dependency list
  // is enough, because the action uses nothing but refs and a state setter, which stay the same
  // between renders.
  useEffect(() => {
    if (platform.os !== 'android') return
    // A back action brings no press position, so the menu is placed at the corner of the menu
    // button, measured in the window. The result arrives in a callback, and if the button isn't
    // mounted nothing opens.
    const showMenu = () =>
      menuButton.current?.measureInWindow((x, y) => {
        setSide('main')
        menu.current?.setVisible(true, { x, y })
      })
    void store.dispatch(setBackAction({ key: 'Home', action: showMenu }))
    return () => void store.dispatch(removeBackAction({ key: 'Home' }))
  }, [])

  // Text and action are set before the dialog is shown, since the one SimpleDialog gets its
  // content through its ref. Logging out happens on confirmation, not here.
  function askToLogOut() {
    question.current?.set({
      text: words().Prompt.LOG_OUT,
      confirmAction: () => void store.dispatch(logOut()),
    })
    question.current?.setVisible(true)
  }

  // Reads the user from the store when called, so it needs no subscription. A probation user gets
  // the login and, if there is a team service, the registration; without the service the list has
  // one entry. Other users can switch accounts or log out.
  function accountEntries() {
    const { Navigator_Label, Profile } = words()
    return UserType.isProbationUser(store.getState().user.currentUser)
      ? [
          { title: Navigator_Label.LEFT_TOP_LOG, action: toPage('Login') },
          ...(hasTeamService() ? [{ title: Navigator_Label.LEFT_TOP_REG, action: toPage('Register') }] : []),
        ]
      : [
          { title: Profile.SWITCH_ACCOUNT, action: toPage('ToggleAccount') },
          { title: Profile.LOG_OUT, action: askToLogOut },
        ]
  }
  function mainEntries() {
    const { Navigator_Label, Profile } = words()
    return [
      {
        title: Navigator_Label.RIGHT_TOP_SETTING,
        // The user is read at the press and not when the list is built, so the settings page
        // receives the current one.
        action: () => NavigationService.navigate('Setting', { user: store.getState().user }),
      },
      { title: Profile.SETTING_LANGUAGE, action: toPage('LanguageSetting') },
      { title: Navigator_Label.RIGHT_TOP_EXIT, action: () => exit.current?.setDialogVisible(true) },
    ]
  }

  // Picks the row of margins: 'upright' whenever the device isn't across, whether tablet or phone;
  // otherwise by isPad.
  const [left, right, usualTop] = margins[across ? (GLOBAL.isPad ? 'pad' : 'phone') : 'upright']
  // A tablet that is across and 600 high gets a top of 10 instead of 64; at 640 or more it keeps
  // 64. For a phone that is across both branches give 10, and upright devices keep 50 at any
  // height. The result is still in design units and is scaled in the header's style.
  const top = across && device.height < roomy ? margins.phone[2] : usualTop
  const { icon_avatar, icon_more } = getPublicAssets().common
  return (
    <Container withoutHeader bottomBar={<MainTabBar navigation={NavigationService} />}>
      <View
        role="banner"
        style={[
          styles.header,
          { paddingLeft: scaleSize(left), paddingRight: scaleSize(right), paddingTop: scaleSize(top) },
        ]}
      >
        <Pressable
          role="button"
          aria-label={words().Profile.MY_ACCOUNT}
          onPress={openAt('account')}
          style={styles.button}
        >
          <Image source={icon_avatar} style={styles.icon} />
        </Pressable>
        <Text role="heading" numberOfLines={1} style={[styles.name, { fontSize: size.fontSize.fontSizeXXl }]}>
          {name}
        </Text>
        <Pressable
          ref={menuButton}
          role="button"
          aria-label={words().Application.MENU}
          onPress={openAt('main')}
          style={styles.button}
        >
          <Image source={icon_more} style={styles.icon} />
        </Pressable>
      </View>
      <ModuleList onOffer={setOffer} />
      <ReadinessLine isNew={isNew} />

      <PopMenu ref={menu} hasCancel={false} getData={side === 'account' ? accountEntries : mainEntries} />
      {offer && !isAsking && (
        <SampleDialog key={offer.id} offer={offer} onClose={() => setOffer(undefined)} />
      )}
      <Dialog
        ref={exit}
        type="modal"
        backHide
        confirmBtnTitle={words().Prompt.CONFIRM}
        cancelBtnTitle={words().Prompt.CANCEL}
        confirmAction={() =>
          exitApplication().catch((error) => tellFailure(words().Application.EXIT_FAILED, error))
        }
      >
        <Message text={words().Prompt.QUIT} />
      </Dialog>
      <SimpleDialog ref={question} />
    </Container>
  )
}

const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center' },
  button: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  icon: { width: 30, height: 30 },
  name: { flex: 1, color: look.ink, fontWeight: 'bold', textAlign: 'center' },
})
