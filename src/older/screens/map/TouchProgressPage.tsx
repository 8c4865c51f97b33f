import { useEffect, useState, useSyncExternalStore } from 'react'
import { StyleSheet, View } from 'react-native'
import { EmptyView, Header } from '@/components'
import type { ToolBarShell } from '@/screens/map/toolbar/ToolBarShell'
import { TouchProgress } from '@/screens/map/toolbar/TouchProgress'
import { GLOBAL } from '@/utils/GLOBAL'

interface TouchProgressPageProps {
  /** The number that it changes; by default the one that was chosen in the tool. */
  selectKey?: string
}

/** The slider of the open tool as a page of its own. The map stays visible below it. */
export function TouchProgressPage({ selectKey }: TouchProgressPageProps) {
  const [shell] = useState(() => GLOBAL.toolBox)
  return (
    <View style={styles.page}>
      <Header headerStyle={styles.header} darkBackBtn />
      <View style={styles.rest}>
        {shell ? <Slider shell={shell} selectKey={selectKey} /> : <EmptyView />}
      </View>
    </View>
  )
}

function Slider({ shell, selectKey }: TouchProgressPageProps & { shell: ToolBarShell }) {
  const state = useSyncExternalStore(shell.subscribe, () => shell.state)
  // The tool's own one makes room meanwhile.
  useEffect(() => {
    const { isTouchProgress, isFullScreen } = shell.state
    shell.setState({ isTouchProgress: false, isFullScreen: false })
    return () => {
      if (shell.state.isShow) shell.setState({ isTouchProgress, isFullScreen })
    }
  }, [shell])
  return <TouchProgress shell={shell} state={{ ...state, selectKey: selectKey ?? state.selectKey }} />
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  header: { backgroundColor: 'transparent', borderBottomWidth: 0 },
  rest: { flex: 1 },
})
