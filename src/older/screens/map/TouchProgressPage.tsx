import { useEffect, useState, useSyncExternalStore } from 'react'
import { StyleSheet, View } from 'react-native'
import { EmptyView, Header } from '@/components'
import type { ToolBarShell } from '@/screens/map/toolbar/ToolBarShell'
import { TouchProgress } from '@/screens/map/toolbar/TouchProgress'
import { GLOBAL } from '@/utils/GLOBAL'
import { usePageParams } from '@/utils/navigation/page'

/** The slider of the open tool as a page of its own. The map stays visible below it. */
export function TouchProgressPage() {
  const [shell] = useState(() => GLOBAL.toolBox)
  return (
    <View style={styles.page}>
      <Header headerStyle={styles.header} darkBackBtn />
      <View style={styles.rest}>{shell ? <Slider shell={shell} /> : <EmptyView />}</View>
    </View>
  )
}

function Slider({ shell }: { shell: ToolBarShell }) {
  const state = useSyncExternalStore(shell.subscribe, () => shell.state)
  /** The number that it changes; by default the one that was chosen in the tool. */
  const { selectKey = state.selectKey } = usePageParams<{ selectKey: string }>()
  // The tool's own one makes room meanwhile.
  useEffect(() => {
    const { isTouchProgress, isFullScreen } = shell.state
    shell.setState({ isTouchProgress: false, isFullScreen: false })
    return () => {
      if (shell.state.isShow) shell.setState({ isTouchProgress, isFullScreen })
    }
  }, [shell])
  return <TouchProgress shell={shell} state={{ ...state, selectKey }} />
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  header: { backgroundColor: 'transparent', borderBottomWidth: 0 },
  rest: { flex: 1 },
})
