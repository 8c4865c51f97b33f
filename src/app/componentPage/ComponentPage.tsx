/*
 * Shows the sections of samples under a bar with three dropdowns. The section choice is React
 * state and filters the page in place, while theme and language are written to the URL's query,
 * which loads the page anew. The dropdowns for those two show what GLOBAL holds. One ToastHost
 * after the scroll view serves the toasts of the sections.
 */
import { type ComponentType, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'
import { ThemeType } from '@/constants/ThemeType'
import { GLOBAL } from '@/utils/GLOBAL'
import { ToastHost } from '../ToastHost'
import { AnalysisParts } from './AnalysisParts'
import { Buttons } from './Buttons'
import { Data } from './Data'
import { Dialogs } from './Dialogs'
import { FormItems } from './FormItems'
import { Frames } from './Frames'
import { HomeParts } from './HomeParts'
import { Lists } from './Lists'
import { MapParts } from './MapParts'
import { Media } from './Media'
import { OverMap } from './OverMap'
import { Pages } from './Pages'
import { Pickers } from './Pickers'
import { PopUps } from './PopUps'
import { Rows } from './Rows'
import { Tabs } from './Tabs'
import { Voice } from './Voice'

/** Add a component that draws `Sample`s, and it has its own place on the page. */
const sections: Record<string, ComponentType> = {
  Frames,
  Buttons,
  FormItems,
  Rows,
  Lists,
  Pickers,
  PopUps,
  OverMap,
  MapParts,
  AnalysisParts,
  Media,
  Data,
  Pages,
  Dialogs,
  Tabs,
  Voice,
  HomeParts,
}

const themes = [ThemeType.LIGHT_THEME, ThemeType.DARK_THEME]
const languages = ['EN', 'CN', 'JA', 'FR', 'TR', 'AR']

/**
 * `section` only seeds the state; a later change of the prop doesn't move the choice. Null or an
 * empty string shows every section, and a name that isn't a key of `sections` leaves the page
 * empty.
 */
export function ComponentPage({ section }: { section: string | null }) {
  const [chosen, setChosen] = useState(section)
  return (
    <>
      <View style={styles.bar}>
        <Choice name="theme" options={themes} value={GLOBAL.ThemeType ?? ''} onChoose={reopen('theme')} />
        <Choice
          name="language"
          options={languages}
          value={GLOBAL.language ?? ''}
          onChoose={reopen('language')}
        />
        <Choice
          name="section"
          options={['', ...Object.keys(sections)]}
          value={chosen ?? ''}
          onChoose={(name) => setChosen(name || null)}
        />
      </View>
      <ScrollView style={styles.page} contentContainerStyle={styles.sections}>
        {Object.entries(sections)
          .filter(([name]) => !chosen || chosen === name)
          .map(([name, Section]) => (
            <View key={name} style={styles.section}>
              <Text role="heading" style={styles.title}>
                {name}
              </Text>
              <Section />
            </View>
          ))}
      </ScrollView>
      <ToastHost />
    </>
  )
}

/**
 * `value` should be one of `options`, or the select has no matching entry to show. An empty option
 * stands for no restriction.
 */
interface ChoiceProps {
  name: string
  options: readonly string[]
  value: string
  onChoose(option: string): void
}

/**
 * Uses the DOM's own select, so it needs a browser. An empty option is labelled from the name, as
 * in "every section", but still reports '' to `onChoose`, which the section dropdown turns into
 * null.
 */
function Choice({ name, options, value, onChoose }: ChoiceProps) {
  return (
    <select aria-label={name} value={value} onChange={(event) => onChoose(event.target.value)}>
      {options.map((option) => (
        <option key={option} value={option}>
          {option || `every ${name}`}
        </option>
      ))}
    </select>
  )
}

/**
 * Takes the parameter's name first and returns the handler for its dropdown. It starts from the
 * present query so that other parameters survive: `?theme=A&language=EN` with FR chosen becomes
 * `?theme=A&language=FR`. Assigning `location.search` navigates, so React state is lost and
 * `chosen` starts again from the `section` prop.
 */
const reopen = (name: string) => (value: string) => {
  const wanted = new URLSearchParams(location.search)
  wanted.set(name, value)
  location.search = wanted.toString()
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', gap: 8, padding: 8, backgroundColor: '#2D2D2F' },
  page: { flex: 1, backgroundColor: look.surface },
  sections: { padding: 12, gap: 28 },
  section: { gap: 14 },
  title: { fontSize: 20, fontWeight: '600', color: look.ink },
})
