/*
 * Shows the terms in a dialog whose button works once a box is ticked, then tells the caller
 * through `confirm`. The language comes from the store: the buttons below the terms dispatch a new
 * one, and the dialog renders again with the page and words that belong to it. Whether the box is
 * ticked is kept here and not in the store.
 */
import { useRef, useState } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { CheckBox, type CheckBoxHandle, Dialog } from '@/components'
import { look } from '@/components/look'
import { useDevice } from '@/components/useDevice'
import { type LanguageCode, words } from '@/language'
import { locale } from '@/platform/locale'
import { languageFor, setLanguage, store, useStore } from '@/store'
import { color, size } from '@/styles'
import { fixedSize } from '@/utils/screen'
import { languages } from './smallPages/languages'
import { PackagedPage } from './webPages/PackagedPage'
import { agreementPage } from './webPages/packagedPages'

/** Nobody uses the application before having agreed. */
export function AgreementDialog({ confirm }: { confirm(isAgreed: boolean): void }) {
  // This subscription renders the dialog again after a change of language, and words() is then
  // read anew.
  const language = useStore(({ setting }) => setting.language)
  // The window limits the dialog, so a margin stays on small screens. If fixedSize left numbers as
  // they are, a window 360 wide would give min(500, 300) = 300.
  const { width, height } = useDevice()
  const [isAgreed, setAgreed] = useState(false)
  // Lets a tap on the text press the box, so the tick still arrives through onChange alone. The
  // text is hidden from screen readers because the box already carries it as its label.
  const box = useRef<CheckBoxHandle>(null)
  const { PROTOCOL, AGREE, READ_AND_AGREE } = words().Protocol
  const fontSize = size.fontSize.fontSizeMd
  // In English the button offers Chinese, in every other language English.
  const other = language === 'EN' ? 'CN' : 'EN'
  const supported = useStore(({ appConfig }) => appConfig.supportLanguage)
  // Gets a button of its own unless it is CN, EN or already shown. On a device with a third
  // language, a dialog in EN offers that language and CN; after a tap on the former, just EN
  // remains.
  const own = languageFor(locale.current(), supported)
  return (
    <Dialog
      type="non_modal"
      defaultVisible
      title={PROTOCOL}
      cancelBtnVisible={false}
      confirmBtnTitle={AGREE}
      confirmBtnDisable={!isAgreed}
      confirmAction={() => confirm(isAgreed)}
      style={{
        width: Math.min(fixedSize(500), width - fixedSize(60)),
        height: Math.min(fixedSize(700), height - fixedSize(120)),
      }}
    >
      <View style={styles.page}>
        <PackagedPage name={agreementPage(language)} title={PROTOCOL} />
      </View>
      <View style={styles.row}>
        <CheckBox ref={box} aria-label={READ_AND_AGREE} onChange={setAgreed} />
        <Pressable tabIndex={-1} aria-hidden onPress={() => box.current?._btnPress()} style={styles.text}>
          <Text style={{ color: look.ink, fontSize }}>{READ_AND_AGREE}</Text>
        </Pressable>
        {/* Both pages of terms have their button; the device's own language is one tap away, too. */}
        {!['CN', 'EN', language].includes(own) && (
          <LanguageButton code={own} title={languages.find(({ key }) => key === own)?.title ?? own} />
        )}
        <LanguageButton code={other} title={other === 'CN' ? '中文' : 'EN'} />
      </View>
    </Dialog>
  )
}

/**
 * Nothing waits for the dispatch; the dialog follows once the store has changed.
 */
function LanguageButton({ code, title }: { code: LanguageCode; title: string }) {
  return (
    <Pressable role="button" onPress={() => void store.dispatch(setLanguage(code))} style={styles.language}>
      <Text style={{ color: color.accent, fontSize: size.fontSize.fontSizeMd }}>{title}</Text>
    </Pressable>
  )
}

/**
 * The page takes the height that the row leaves. Text and language buttons are at least 44 high,
 * to be easy to hit with a finger.
 */
const styles = StyleSheet.create({
  // Its room is there before it is: nothing below may move away under a finger.
  page: { flex: 1 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: 4,
    paddingHorizontal: 6,
    borderTopWidth: 1,
    borderTopColor: look.line,
  },
  text: { flex: 1, minHeight: 44, justifyContent: 'center' },
  language: {
    minWidth: 52,
    minHeight: 44,
    paddingHorizontal: 6,
    alignItems: 'center',
    justifyContent: 'center',
  },
})
