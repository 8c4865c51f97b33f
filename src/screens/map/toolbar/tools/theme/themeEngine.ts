import { type LayerRecord, OThemeCartography } from '@/bridge/EngineBridge'
import { type LanguagePack, words } from '@/language'
import { store } from '@/store'
import { Toast } from '@/utils/toast'
import type { ThemeOperation } from './themeKinds'

export const currentLayer = (): Partial<LayerRecord> => store.getState().layers.currentLayer

/** Asks the engine's operation of that name: they all take one record. */
export function askTheme<Answer>(operation: ThemeOperation, record: object, ...more: unknown[]) {
  const ask = OThemeCartography[operation] as (...args: unknown[]) => Promise<unknown>
  return ask(record, ...more) as Promise<Answer>
}

interface Outcome {
  Result?: boolean
  Error?: string
}

/** The engine's names for what keeps it from making a theme, and what users are told. */
const reasons: Partial<Record<string, keyof LanguagePack['Application'] | keyof LanguagePack['Prompt']>> = {
  TypeError: 'HEAT_MAP_DATASET_TYPE_ERROR',
  NoValues: 'THEME_NO_NUMBERS',
  AllEqual: 'THEME_ALL_EQUAL',
  TooFewValues: 'THEME_FEW_VALUES',
  TooManyValues: 'THEME_MANY_VALUES',
  NotPositive: 'THEME_NOT_POSITIVE',
  Negative: 'THEME_NEGATIVE',
  NoRegions: 'THEME_REGIONS_ONLY',
  NoGrid: 'PLEASE_SELECT_A_RASTER_LAYER',
  NoSuchField: 'THEME_FIELD_GONE',
  NoFields: 'CHOOSE_FIELDS',
  NotFound: 'THEME_DATA_GONE',
}

/** Says what stands against a theme, or something else when that has no words of its own. */
export function tell(reason: string | undefined, otherwise: keyof LanguagePack['Prompt']): void {
  // Whoever has cancelled it knows.
  if (reason === 'Stopped') return
  const { Application, Prompt } = words()
  const texts: Partial<Record<string, string>> = { ...Application, ...Prompt }
  Toast.show(texts[reasons[reason ?? ''] ?? otherwise] ?? Prompt[otherwise])
}

/**
 * Has the engine make or change a thematic layer. When it can't, the user hears why, the layer is as it was, and this
 * is false.
 */
export async function haveThemed(
  operation: ThemeOperation,
  record: object,
  otherwise: keyof LanguagePack['Prompt'] = 'SETTING_FAILED',
): Promise<boolean> {
  try {
    const answer = await askTheme<boolean | Outcome | undefined>(operation, record)
    const { Result, Error: reason } = typeof answer === 'object' ? answer : { Result: answer }
    if (Result !== false) return true
    tell(reason, otherwise)
  } catch (error) {
    console.warn(`${operation} failed: ${error}`)
    tell((error as Error).name, otherwise)
  }
  return false
}
