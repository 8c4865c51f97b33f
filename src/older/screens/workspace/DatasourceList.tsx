/*
 * Draws datasources as headed groups with their datasets below. It keeps no fold state itself:
 * pressing a heading reports the section's index through onFold, and isShow decides what is seen.
 * The helper folded returns a new array in which the section with that index has isShow reversed,
 * ready to be passed in again. Rows of a folded section are still rendered, but as hidden and
 * without separators.
 */
import { Fragment } from 'react'
import { ScrollView, View } from 'react-native'
import { DataSetListItem, DataSetListSection, ListSeparator, type PopBtnRecord } from '@/components'
import type { DatasetRow, DatasourceSection } from './datasources'

interface Props<Row extends DatasetRow> {
  /**
   * The rows are typed by the caller, so extra fields on them reach onPress and rowOptions without
   * a cast.
   */
  sections: readonly (Omit<DatasourceSection, 'data'> & { data: readonly Row[] })[]
  /** The rows of a datasource are folded up or out. */
  onFold(index: number): void
  radio?: boolean
  /** Stands beside datasets that the map holds already. */
  subTitle?: string
  /**
   * Called with the pressed row itself; without it the rows get no press handler.
   */
  onPress?(row: Row): void
  rowOptions?(row: Row): readonly PopBtnRecord[]
  /**
   * Asked again for each section at every render, so the options can follow the section's state.
   */
  sectionOptions?(section: DatasourceSection): readonly PopBtnRecord[]
}

/**
 * Headings and rows get the same height.
 */
const height = 60

/** Datasources with their datasets below them. */
export function DatasourceList<Row extends DatasetRow>({ sections, onFold, ...props }: Props<Row>) {
  return (
    <ScrollView>
      {sections.map((section) => (
        <View key={section.key} role="group" aria-label={section.key}>
          <DataSetListSection
            data={section}
            height={height}
            options={props.sectionOptions?.(section as unknown as DatasourceSection)}
            onPress={() => onFold(section.index)}
          />
          {section.data.map((row) => (
            <Fragment key={row.key}>
              <DataSetListItem
                data={row}
                hidden={!section.isShow}
                height={height}
                radio={props.radio}
                subTitle={props.subTitle}
                options={props.rowOptions?.(row)}
                onPress={props.onPress}
              />
              {section.isShow && <ListSeparator />}
            </Fragment>
          ))}
        </View>
      ))}
    </ScrollView>
  )
}

/** The same datasources, one of them folded the other way. */
export const folded = <Section extends { index: number; isShow: boolean }>(
  sections: readonly Section[],
  index: number,
): Section[] =>
  sections.map((section) => (section.index === index ? { ...section, isShow: !section.isShow } : section))
