/*
 * Collects the kinds of a problem, its description and a way to reach the sender, and sends them
 * through the engine's bridge. The three states decide together what is still missing; that one
 * answer drives both the look of the button and the check on submitting.
 */
import { useState } from 'react'
import { Image, ScrollView, StyleSheet, Text, TextInput } from 'react-native'
import { getPublicAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { Button, Container } from '@/components'
import { fieldLook, look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { words } from '@/language'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { toggled } from '@/utils/toggled'
import { succeeds } from '@/utils/whyFailed'

/** A report about a problem, or a wish, for those who make the application. */
export function SuggestionFeedback() {
  // Holds the titles as shown, which are also what is sent. They serve as React keys too, so the
  // three texts must differ in each language.
  const [kinds, setKinds] = useState<string[]>([])
  const [detail, setDetail] = useState('')
  const [contact, setContact] = useState('')
  const { Profile } = words()
  // The fields use at least 16, because Apple's browser enlarges the page when a field with
  // smaller text gets the focus, and `followKeyboard` makes no room for the keyboard on an
  // enlarged page.
  const { fontSizeLg, fontSizeMd } = size.fontSize

  // The first gap in the order of the form, or false when there is none. With one kind chosen and
  // no description it is the text that asks for the description, even if the contact is empty as
  // well. A single space counts as filled in.
  const missing =
    (kinds.length === 0 && Profile.SUGGESTION_SELECT_PROBLEMS) ||
    (!detail && Profile.SUGGESTION_PROBLEMS_DETAIL) ||
    (!contact && Profile.SUGGESTION_CONTACT_WAY_INPUT)
  async function submit() {
    // Stops before the loading indicator appears, so nothing has to be undone here.
    if (missing) return Toast.show(missing)
    GLOBAL.Loading?.setLoading(true, Profile.SUGGESTION_SUBMIT)
    // Each title is wrapped in an object of its own: ['A', 'B'] goes out as [{ problemTitle: 'A'
    // }, { problemTitle: 'B' }].
    const sending = OMap.suggestionFeedback({
      problemItems: kinds.map((problemTitle) => ({ problemTitle })),
      problemsDetail: detail,
      contactWay: contact,
    })
    if (await succeeds(sending, Profile.SUGGESTION_SUBMIT_FAILED))
      Toast.show(Profile.SUGGESTION_SUBMIT_SUCCEED)
    // Stands outside the condition, so the indicator also goes away after a failure. The form
    // keeps its content, and the user can send it again without typing.
    GLOBAL.Loading?.setLoading(false)
  }

  const title = (text: string) => (
    <Text role="heading" style={[styles.title, { fontSize: fontSizeLg }]}>
      {text}
    </Text>
  )
  return (
    <Container headerProps={{ title: Profile.SETTING_SUGGESTION_FEEDBACK }}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
        {title(Profile.SUGGESTION_SELECT_PROBLEMS)}
        {[
          Profile.SUGGESTION_FUNCTION_ABNORMAL,
          Profile.SUGGESTION_PRODUCT_ADVICE,
          Profile.SUGGESTION_OTHER_PROBLEMS,
        ].map((kind) => (
          <Kind
            key={kind}
            title={kind}
            isChosen={kinds.includes(kind)}
            onPress={() => setKinds(toggled(kinds, kind))}
          />
        ))}

        {title(Profile.SUGGESTION_PROBLEMS_DETAIL)}
        <TextInput
          multiline
          value={detail}
          onChangeText={setDetail}
          aria-label={Profile.SUGGESTION_PROBLEMS_DETAIL}
          placeholder={Profile.SUGGESTION_PROBLEMS_DESCRIPTION}
          placeholderTextColor={look.hint}
          style={[styles.field, styles.high, { fontSize: Math.max(16, fontSizeMd) }]}
        />

        {title(Profile.SUGGESTION_CONTACT_WAY)}
        <TextInput
          value={contact}
          onChangeText={setContact}
          aria-label={Profile.SUGGESTION_CONTACT_WAY}
          placeholder={Profile.SUGGESTION_CONTACT_WAY_INPUT}
          placeholderTextColor={look.hint}
          style={[styles.field, { fontSize: Math.max(16, fontSizeMd) }]}
        />
        <Button title={Profile.SUGGESTION_SUBMIT} isReady={!missing} onPress={submit} style={styles.submit} />
      </ScrollView>
    </Container>
  )
}

/**
 * The whole row is the checkbox, and the image only mirrors `isChosen`. The choice itself lives in
 * the form.
 */
function Kind({ title, isChosen, onPress }: { title: string; isChosen: boolean; onPress(): void }) {
  const { icon_check, icon_uncheck } = getPublicAssets().common
  return (
    <ListRow role="checkbox" aria-checked={isChosen} aria-label={title} onPress={onPress} style={styles.kind}>
      <Image source={isChosen ? icon_check : icon_uncheck} style={styles.box} />
      <Text style={[styles.text, { fontSize: size.fontSize.fontSizeMd }]}>{title}</Text>
    </ListRow>
  )
}

/**
 * In a window 1000 wide the form stays at 720, with 140 free on either side. `high` has to follow
 * `field` in a style list, since its minimum of 130 replaces the 52.
 */
const styles = StyleSheet.create({
  form: { width: '100%', maxWidth: 720, alignSelf: 'center', paddingHorizontal: 16, paddingBottom: 32 },
  title: { paddingTop: 20, paddingBottom: 8, color: look.ink, fontWeight: '600', textAlign: 'left' },
  kind: { paddingHorizontal: 0 },
  box: { width: 26, height: 26 },
  text: { flex: 1, color: look.ink, textAlign: 'left' },
  field: { ...fieldLook, minHeight: 52, padding: 12 },
  high: { minHeight: 130, textAlignVertical: 'top' },
  submit: { marginTop: 28, minHeight: 52, width: '94%', alignSelf: 'center' },
})
