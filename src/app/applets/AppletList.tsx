/*
 * Shows the enabled applets with check boxes and removes the checked ones. The page works on its
 * own copy of the list: a removal goes to the store and to enableApplets first, then to that copy,
 * and last the caller is told through refresh.
 */
import { useState } from 'react'
import { ScrollView } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Button, Container, EmptyView } from '@/components'
import { words } from '@/language'
import { BottomRow } from '@/screens/mine/BottomRow'
import { MineItem } from '@/screens/mine/list/MineItem'
import { setOldMapModule, store } from '@/store'
import { Toast } from '@/utils/toast'
import { toggled } from '@/utils/toggled'
import { enableApplets } from './enabledApplets'

interface AppletListProps {
  /** The keys of the enabled applets. */
  data: string[]
  /** Runs when there are fewer. */
  refresh: () => void
}

/** Takes applets from Home. */
export function AppletList({ data, refresh }: AppletListProps) {
  // The given keys only fill the first state; a later change of data doesn't reach an open page.
  const [applets, setApplets] = useState(data)
  const [chosen, setChosen] = useState<readonly string[]>([])
  const { Profile, Map_Layer, Prompt } = words()

  async function remove() {
    if (chosen.length === 0) return Toast.show(Prompt.SELECT_AT_LEAST_ONE)
    // With a, b, c enabled and b chosen, a and c are left, in their old order.
    const left = applets.filter((key) => !chosen.includes(key))
    // One after the other, each awaited. If a step rejects, the lines below don't run, so the rows
    // and their checks stay as they were.
    for (const key of chosen) await store.dispatch(setOldMapModule(key))
    await enableApplets(left)
    setApplets(left)
    setChosen([])
    refresh()
  }
  return (
    <Container headerProps={{ title: Profile.MY_APPLET }}>
      {applets.length === 0 && <EmptyView />}
      {applets.length > 0 && (
        <>
          <ScrollView>
            {applets.map((key) => (
              <MineItem
                key={key}
                image={getThemeAssets().mine.my_applets_default}
                text={key}
                showCheck
                checked={chosen.includes(key)}
                onPressCheck={() => setChosen(toggled(chosen, key))}
              />
            ))}
          </ScrollView>
          <BottomRow>
            <Button
              title={Map_Layer.LAYERS_REMOVE}
              type="RED"
              isReady={chosen.length > 0}
              onPress={() => void remove()}
            />
          </BottomRow>
        </>
      )}
    </Container>
  )
}
