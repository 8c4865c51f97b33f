/*
 * Shows the application's icon, name and version, the ways to get in touch, and links to the
 * manual, licences and legal texts. What it shows comes from the settings and the words of the
 * current language, and entries whose setting is empty are left out. Every link leads to the same
 * page, which is told by a type what to show.
 */
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { Container, ListSeparator } from '@/components'
import { look } from '@/components/look'
import { SettingRow } from '@/components/Row/SettingRow'
import { useDevice } from '@/components/useDevice'
import { settings } from '@/constants/settings'
import { words } from '@/language'
import { useStore } from '@/store'
import { color, size } from '@/styles'
import { toPage } from '@/utils/navigation/toPage'
import { scaleSize } from '@/utils/screen'
import type { WebPageType } from '../webPages/webPages'

/**
 * Gives the handler for a press instead of navigating at once, which is why it can be called while
 * rendering.
 */
const open = (type: WebPageType) => toPage('Protocol', { type })

/** Who makes the application, and how to reach them. */
export function AboutQuorvi() {
  // Reading the language from the store makes the page render again when it changes, so that the
  // words and the joiner below are fetched anew.
  const language = useStore(({ setting }) => setting.language)
  const { height } = useDevice()
  const { Profile } = words()
  const { version, webSite, serviceHotline, sales, copyright } = settings
  const icon = Math.max(88, scaleSize(128))
  // Empty parts drop out before joining: "123" and "45" give "123-45", or "123转45" in Chinese, and
  // "123" alone stays as it is. Without both the text is empty and its row isn't shown.
  const consultation = [sales.number, sales.extension].filter(Boolean).join(language === 'CN' ? '转' : '-')
  // The type serves as the page to open and as the React key, so it must differ between links.
  // Without a web site the agreement comes first, and since the separator depends on the place, no
  // line is drawn before it.
  const links = [
    ...(webSite ? [[Profile.BUSINESS_WEBSITE, 'offcial'] as const] : []),
    [Profile.SERVICE_AGREEMENT, 'protocol'],
    [Profile.PRIVACY_POLICY, 'Privacy'],
  ] as const
  return (
    <Container headerProps={{ title: `${Profile.SETTING_ABOUT}Orvane Quorvi${Profile.SETTING_ABOUT_AFTER}` }}>
      <ScrollView contentContainerStyle={styles.page}>
        <View style={[styles.head, { paddingVertical: height * 0.05 }]}>
          <Image source={{ uri: '/icons/quorvi.svg' }} style={{ width: icon, height: icon }} />
          <Text role="heading" style={[styles.name, { fontSize: size.fontSize.fontSizeXXXl }]}>
            Orvane Quorvi
          </Text>
          <Text style={[styles.quiet, { fontSize: size.fontSize.fontSizeSm }]}>{version}</Text>
        </View>

        {serviceHotline !== '' && <SettingRow title={Profile.SERVICE_HOTLINE} value={serviceHotline} />}
        {consultation !== '' && <SettingRow title={Profile.SALES_CONSULTATION} value={consultation} />}
        <SettingRow title={Profile.HELP_MANUAL} onPress={open('userHelp')} />
        <SettingRow title={Profile.LICENSES} onPress={open('licences')} />

        <View style={styles.rest} />
        <View style={styles.links}>
          {links.map(([title, type], place) => (
            <View key={type} style={styles.link}>
              {place > 0 && <ListSeparator mode="vertical" height={16} color={look.line} />}
              <Pressable role="link" onPress={open(type)} style={styles.touch}>
                <Text style={[styles.linkText, { fontSize: size.fontSize.fontSizeMd }]}>{title}</Text>
              </Pressable>
            </View>
          ))}
        </View>
        <Text style={[styles.quiet, styles.copyright, { fontSize: size.fontSize.fontSizeXs }]}>
          {copyright}
        </Text>
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({
  page: { flexGrow: 1 },
  head: { alignItems: 'center', gap: 8 },
  name: { color: look.ink, fontWeight: '600' },
  quiet: { color: look.quiet },
  rest: { flex: 1, minHeight: 24 },
  links: { flexDirection: 'row', justifyContent: 'center', paddingHorizontal: 8 },
  link: { flexShrink: 1, minWidth: 'auto', flexDirection: 'row', alignItems: 'center' },
  touch: { flexShrink: 1, minWidth: 'auto', minHeight: 44, paddingHorizontal: 8, justifyContent: 'center' },
  linkText: { color: color.accent, textAlign: 'center', wordBreak: 'keep-all' },
  copyright: { maxWidth: 385, alignSelf: 'center', paddingTop: 4, paddingBottom: 24, textAlign: 'center' },
})
