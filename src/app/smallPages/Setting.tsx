/*
 * Lays out a scrolling list of settings in which a row opens a page, shows a toast or just
 * displays a value. Some rows depend on the readiness, the team service or the configuration in
 * the store, and drop out when that gives nothing. The switch for the status bar holds its own
 * state, filled from the stored record and changed through `hideStatusBar`.
 */
import { ScrollView, StyleSheet, Text } from 'react-native'
import { Container } from '@/components'
import { look } from '@/components/look'
import { SettingRow } from '@/components/Row/SettingRow'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { quietly, useRead } from '@/components/useRead'
import { words } from '@/language'
import { type UserState, useStore } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { toPage } from '@/utils/navigation/toPage'
import { hasTeamService } from '@/utils/teamService'
import { Toast } from '@/utils/toast'
import { useReadiness } from '../readiness'
import { hideStatusBar, isStatusBarHidden } from '../startUp/statusBar'

interface SettingProps {
  /** Whose settings they are. They belong to the device, so nothing depends on it. */
  user?: UserState
}

export function Setting(_: SettingProps) {
  const { alias, about } = useStore(({ appConfig }) => appConfig)
  const { Profile } = words()
  // The row puts a zero-width space behind each underscore, so that a long version can break
  // there: "V2_7_x64" may wrap after "V2_" or "7_". The toast gets the plain text.
  const version = `${GLOBAL.APP_VERSION}_${GLOBAL.SYSTEM_VERSION}`
  const readiness = useReadiness()
  return (
    <Container headerProps={{ title: Profile.SETTINGS }}>
      <ScrollView>
        <StatusBarSwitchItem label={Profile.STATUSBAR_HIDE} />
        <SettingRow title={Profile.SETTING_LOCATION_DEVICE} onPress={toPage('LocationSetting')} />
        {readiness && <SettingRow title={readiness.state} value={readiness.detail} />}
        <SettingRow
          title={Profile.SETTING_CHECK_VERSION}
          right={
            <Text style={[styles.version, { fontSize: size.fontSize.fontSizeMd }]}>
              {version.replaceAll('_', '_\u200B')}
            </Text>
          }
          onPress={() => Toast.show(version)}
        />
        {hasTeamService() && (
          <SettingRow title={Profile.SETTING_SUGGESTION_FEEDBACK} onPress={toPage('SuggestionFeedback')} />
        )}
        {(about as { isShow?: boolean } | undefined)?.isShow && (
          <SettingRow
            title={Profile.SETTING_ABOUT + alias + Profile.SETTING_ABOUT_AFTER}
            onPress={toPage('AboutQuorvi')}
          />
        )}
      </ScrollView>
    </Container>
  )
}

function StatusBarSwitchItem({ label }: { label: string }) {
  // Until the record has been read the value is undefined, and the switch stands at off.
  const [isOn = false, , setOn] = useRead(
    isStatusBarHidden,
    [],
    quietly("The status bar's state isn't known"),
  )
  async function change(next: boolean) {
    // `hideStatusBar` writes the record before it touches the screen. When that write is rejected
    // the next line isn't reached, so the switch goes on showing what is stored.
    await hideStatusBar(next)
    setOn(next)
  }
  return <SwitchRow title={label} value={isOn} onChange={change} />
}

const styles = StyleSheet.create({
  // Its parts belong together: rather the title takes a second line, but no word of that may be torn.
  version: { flexShrink: 0, maxWidth: '72%', color: look.quiet, textAlign: 'right' },
})
