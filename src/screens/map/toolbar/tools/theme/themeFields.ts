/*
 * Asks the engine for the fields of a layer or dataset and makes one list section of those that a
 * theme can use. The caller's `row` is spread last into each row, so it can add an action or mark
 * and also replace what is set here. The number types decide both the filter and the separate
 * check for a single field type.
 */
import { OThemeCartography } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { datasetTitle } from '../../../datasetTitle'
import type { ToolbarListSection, ToolbarRow } from '../../list/section'
import { gridTypes } from './themeKinds'

/** Types of fields that a theme can count with. */
const numbers = ['DOUBLE', 'INT16', 'INT32', 'INT64', 'LONGBINARY', 'SINGLE']

/** Labels can show texts; every other kind counts. */
export const isThemeFieldTypeAvailable = (fieldType: string, kind?: string) =>
  kind === 'THEME_UNIFY_LABEL' || numbers.includes(fieldType)

export interface ThemeField {
  expression: string
  fieldTypeStr: string
  datasourceName?: string
  datasetName?: string
}

/**
 * The presence of `layer` tells the two forms apart at run time, so a source by dataset must not
 * carry that key.
 */
export type FieldSource = { layer: string } | { alias: string; dataset: string }

/** The fields of a layer or dataset that a theme can tell of, as one section. `row` says what a tap does. */
export async function themeFields(
  source: FieldSource,
  takesTexts: boolean,
  row: (field: ThemeField) => Partial<ToolbarRow>,
): Promise<ToolbarListSection[]> {
  const { language } = GLOBAL
  const { dataset, list } = await ('layer' in source
    ? OThemeCartography.getThemeExpressionByLayerName(language, source.layer)
    : OThemeCartography.getThemeExpressionByDatasetName(language, source.alias, source.dataset))
  const { FieldType, Application, Map_Label, Map_Attribute } = words()
  // Widened so that a type without a translation gives undefined, and its raw name is shown
  // instead.
  const names: Partial<Record<string, string>> = FieldType
  const way = `${Map_Label.ATTRIBUTE} › ${Map_Attribute.ATTRIBUTE_FIELD_ADD}`
  const withoutNumbers = takesTexts ? undefined : `${Application.THEME_NO_NUMBER_FIELDS}\n\n${way}`
  // The type of dataset goes first: a DEM gets NO_FIELDS whether or not texts are taken.
  // Otherwise, a list that takes texts has no message of its own, and one for numbers also says
  // where to add a field.
  const emptyText = gridTypes.includes(dataset.datasetType) ? Application.NO_FIELDS : withoutNumbers
  return [
    {
      title: datasetTitle(dataset.datasetName, dataset.datasourceName),
      datasetType: dataset.datasetType,
      expressionType: true,
      emptyText,
      data: list
        .filter(({ fieldTypeStr }) => takesTexts || numbers.includes(fieldTypeStr))
        .map(({ datasourceName, datasetName, ...field }) => ({
          ...field,
          info: {
            infoType: 'fieldType' as const,
            fieldType: names[field.fieldTypeStr] ?? field.fieldTypeStr,
          },
          ...row({ datasourceName, datasetName, ...field }),
        })),
    },
  ]
}
