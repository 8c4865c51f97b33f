/*
 * Lets the user pick a language or leave it to the automatic choice. A pick stays in the page's
 * own state until it is saved, so leaving the page otherwise changes nothing.
 */
import { useState } from 'react'
import { ScrollView } from 'react-native'
import { ChoiceList, Container } from '@/components'
import { type LanguageCode, words } from '@/language'
import { setLanguage, store, useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { languages } from './languages'
import { SaveButton } from './SaveButton'

export function LanguageSetting() {
  const { language, autoLanguage } = useStore(({ setting }) => setting)
  const supported = useStore(({ appConfig }) => appConfig.supportLanguage) ?? []
  // Kept from the first render, without a setter, so that the save button compares with what was
  // set when the page opened.
  const [before] = useState<LanguageCode | 'AUTO'>(autoLanguage ? 'AUTO' : language)
  const [chosen, setChosen] = useState(before)

  // When this leaves nothing, for example because no supported languages are configured, the list
  // below offers all languages instead of "AUTO" alone.
  const offered = languages.filter(({ key }) => supported.includes(key))
  const { SETTING_LANGUAGE, SETTING_LANGUAGE_AUTO, SAVE } = words().Profile
  function save() {
    void store.dispatch(setLanguage(chosen))
    NavigationService.goBack('LanguageSetting')
  }
  return (
    <Container
      headerProps={{
        title: SETTING_LANGUAGE,
        headerRight: <SaveButton title={SAVE} enabled={chosen !== before} onPress={save} />,
      }}
    >
      <ScrollView>
        <ChoiceList
          title={SETTING_LANGUAGE}
          choices={[
            { key: 'AUTO', title: SETTING_LANGUAGE_AUTO },
            ...(offered.length > 0 ? offered : languages),
          ]}
          chosen={chosen}
          onChoose={(key) => setChosen(key as typeof chosen)}
        />
      </ScrollView>
    </Container>
  )
}
