/*
 * Lets the account move its map modules between two sections, singly through a menu or several at
 * once in batch mode. Adding, removing and moving each build a new pair of lists and give it to
 * `change`, which shows it first and then records it. Batch mode lives in two states that belong
 * together: `batch` names the list that is picked from, `chosen` the keys picked in it. A single
 * `PopMenu` serves the header and the rows, and gets its entries just before it opens.
 */
import { useRef, useState } from 'react'
import { type GestureResponderEvent, ScrollView, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import {
  Button,
  Container,
  EmptyView,
  HeaderButton,
  PopMenu,
  type PopMenuHandle,
  type PopMenuItem,
  TextBtn,
} from '@/components'
import { isMeant } from '@/components/isMeant'
import { FoldingTitle } from '@/components/Row/FoldingTitle'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { BottomRow } from '@/screens/mine/BottomRow'
import { BatchHeadBar } from '@/screens/mine/list/BatchHeadBar'
import { MineItem } from '@/screens/mine/list/MineItem'
import { Toast } from '@/utils/toast'
import { toggled } from '@/utils/toggled'
import { tellFailure } from '@/utils/whyFailed'
import { appletsOfAccount, enableApplets } from './enabledApplets'

/**
 * These are also the property names of what `appletsOfAccount` gives, so `applets[list]` works for
 * either section.
 */
type List = 'enabled' | 'others'

/** Which applets Home shows, and in which order. */
export function MyApplet() {
  // Sections named here hide their rows. Both are open at first.
  const [folded, setFolded] = useState<readonly List[]>([])
  /** The list of which several are moved at once to the other. */
  const [batch, setBatch] = useState<List>()
  // Keys out of the `batch` list. `add` appends them to the enabled ones in the order they have
  // here.
  const [chosen, setChosen] = useState<readonly string[]>([])
  const [entries, setEntries] = useState<PopMenuItem[]>([])
  const menu = useRef<PopMenuHandle>(null)
  const [read, , setApplets] = useRead(appletsOfAccount, [])
  // The empty lists let the page render before the first read is done. The empty view asks `read`
  // itself, so it doesn't claim that there is nothing while nobody knows yet.
  const applets = read ?? { enabled: [], others: [] }

  const { Find, Profile, Prompt, Application } = words()
  const { enabled, others } = applets

  // The lists on the page change at once, without waiting for the record. Only the enabled keys
  // are recorded, for the next read takes `others` to be whatever isn't among them.
  async function change(next: Record<List, string[]>) {
    setApplets(next)
    await enableApplets(next.enabled)
  }
  const without = (list: string[], keys: readonly string[]) => list.filter((key) => !keys.includes(key))
  // Both lists change in one step, so a key stands in exactly one of them. New ones go to the end,
  // which makes them the last on Home.
  const add = (keys: readonly string[]) =>
    change({ enabled: [...enabled, ...keys], others: without(others, keys) })
  const remove = (keys: readonly string[]) =>
    change({ enabled: without(enabled, keys), others: [...others, ...keys] })
  /** Nothing changes beyond either end. */
  async function move(key: string, by: 1 | -1) {
    const place = enabled.indexOf(key)
    // Undefined at an index of -1 or past the end, which is how a move beyond either end is
    // noticed.
    const other = enabled[place + by]
    // Swaps two neighbours in copies, without touching the state. Moving B down in A, B, C gives
    // A, C, C after the first `with` and A, C, B after the second.
    if (other) await change({ others, enabled: enabled.with(place, other).with(place + by, key) })
  }

  // Only the enabled modules have an order that is recorded, so only their rows offer to move up
  // and down.
  const entriesOf = (list: List, key: string): PopMenuItem[] =>
    list === 'others'
      ? [{ title: Profile.ADD_APPLET, action: () => void add([key]) }]
      : [
          { title: Profile.MOVE_UP, action: () => void move(key, -1) },
          { title: Profile.MOVE_DOWN, action: () => void move(key, 1) },
          { title: Profile.DELETE_APPLET, action: () => void remove([key]) },
        ]
  // `batch` names the list that modules leave: adding picks from `others`, deleting from
  // `enabled`.
  const pageEntries: PopMenuItem[] = [
    { title: Profile.BATCH_ADD, action: () => setBatch('others') },
    { title: Profile.BATCH_DELETE, action: () => setBatch('enabled') },
  ]
  // Opens the one menu where the finger was, with the entries for what was tapped.
  function open(wanted: PopMenuItem[], { nativeEvent }: GestureResponderEvent) {
    setEntries(wanted)
    menu.current?.setVisible(true, { x: nativeEvent.pageX, y: nativeEvent.pageY })
  }
  // The choice has to go as well, or its keys would still be counted when the next batch begins,
  // perhaps in the other list.
  function endBatch() {
    setBatch(undefined)
    setChosen([])
  }

  async function moveChosen() {
    if (chosen.length === 0) return Toast.show(Prompt.SELECT_AT_LEAST_ONE)
    const isAdding = batch === 'others'
    // Only taking modules away asks first. After a "no" the choice is kept, so it can be
    // corrected.
    if (!isAdding && !(await isMeant(Prompt.BATCH_DELETE_CONFIRM))) return
    const [success, failure] = isAdding
      ? [Prompt.ADD_SUCCESS, Prompt.ADD_FAILED]
      : [Prompt.DELETED_SUCCESS, Prompt.FAILED_TO_DELETE]
    const work = isAdding ? add(chosen) : remove(chosen)
    // `work` already has its keys, so clearing the choice doesn't affect it. The moved keys have
    // left the list and mustn't be counted any more. Batch mode itself goes on until `endBatch`.
    setChosen([])
    await work.then(
      () => Toast.show(success),
      (error: unknown) => tellFailure(failure, error),
    )
  }

  // Called as a function and not used as a component: it is made anew in each render, and as a
  // component its rows would be mounted anew each time.
  const section = (list: List, title: string) => (
    <View role="group" aria-label={title}>
      <FoldingTitle
        title={title}
        isFolded={folded.includes(list)}
        onPress={() => setFolded(toggled(folded, list))}
      />
      {!folded.includes(list) && read?.[list].length === 0 && <EmptyView />}
      {!folded.includes(list) &&
        applets[list].map((key) => (
          <MineItem
            key={key}
            image={getThemeAssets().mine.my_applets_default}
            text={key}
            showCheck={batch === list}
            checked={chosen.includes(key)}
            onPressCheck={() => setChosen(toggled(chosen, key))}
            onPressMore={(event) => open(entriesOf(list, key), event)}
          />
        ))}
    </View>
  )
  // In batch mode the page's menu gives way to the button that ends it, so nobody can switch to
  // the other list while keys of the first are chosen.
  const headerRight = batch ? (
    <TextBtn btnText={Prompt.COMPLETE} btnClick={endBatch} />
  ) : (
    <HeaderButton
      icon={getPublicAssets().common.icon_more}
      aria-label={Application.MENU}
      onPress={(event) => open(pageEntries, event)}
    />
  )
  return (
    <Container headerProps={{ title: Profile.MY_APPLET, headerRight }}>
      {batch && (
        <BatchHeadBar
          select={chosen.length}
          total={applets[batch].length}
          selectAll={() => setChosen(applets[batch])}
          deselectAll={() => setChosen([])}
        />
      )}
      <ScrollView>
        {section('enabled', Find.APPLET)}
        {section('others', Profile.MY_APPLET)}
      </ScrollView>
      {batch && (
        <BottomRow>
          <Button
            title={batch === 'others' ? Profile.BATCH_ADD : Profile.BATCH_DELETE}
            type={batch === 'others' ? 'BLUE' : 'RED'}
            isReady={chosen.length > 0}
            onPress={() => void moveChosen()}
          />
        </BottomRow>
      )}
      <PopMenu ref={menu} hasCancel={false} getData={() => entries} />
    </Container>
  )
}
