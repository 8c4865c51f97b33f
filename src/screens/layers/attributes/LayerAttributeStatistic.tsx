/*
 * Shows one computed number for an attribute field, with a strip of tabs to choose how it is
 * computed. Pressing a tab sets the wanted method, which starts a new read: the engine is asked
 * and its answer turned into text. Method and result come out of that read as one value, so the
 * marked tab, the heading and the number belong together. The type and the alias of the field come
 * straight from the props and wait for nothing.
 */
import { useState } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { type FieldEntry, type LayerRecord, OMap, StatisticMode } from '@/bridge/EngineBridge'
import { Container, TextBtn } from '@/components'
import { look } from '@/components/look'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { color, size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { tellFailure } from '@/utils/whyFailed'
import { LayerUtils } from '../LayerUtils'
import { exactText } from './exactText'

interface LayerAttributeStatisticProps {
  /**
   * Its name and its type are read as well as its caption; what is missing gets a default in the
   * component.
   */
  fieldInfo: FieldEntry
  layer: Partial<LayerRecord>
}

/** So many rows that the engine answers their number alone. */
const countOnly = 1e11

/**
 * The order is that of the tabs, and the first entry is the one chosen at the start. Each key also
 * picks the label out of Map_Attribute, so a new entry needs a word of the same name there.
 */
const methods = [
  { key: 'SUM', value: StatisticMode.SUM },
  { key: 'AVERAGE', value: StatisticMode.AVERAGE },
  { key: 'MAX', value: StatisticMode.MAX },
  { key: 'MIN', value: StatisticMode.MIN },
  { key: 'VARIANCE', value: StatisticMode.VARIANCE },
  { key: 'STANDARD_DEVIATION', value: StatisticMode.STDDEVIATION },
  { key: 'COUNT_UNIQUE', value: undefined },
] as const
type Method = (typeof methods)[number]

/**
 * Where there is a mode, the engine computes the number itself. Counting unique values has none,
 * so the rows are grouped by the field and the total is taken: 3, 3 and 7 make two groups, hence
 * 2. The comparison is with undefined because a mode numbered 0 would fail a plain truth test.
 */
async function count(path: string, field: string, { value }: Method): Promise<number> {
  if (value !== undefined) return OMap.statistic(path, false, field, value)
  return (await OMap.getLayerAttribute(path, 0, countOnly, { groupBy: field })).total
}

/** One number that says something about all values of a field. */
export function LayerAttributeStatistic({ fieldInfo, layer }: LayerAttributeStatisticProps) {
  const { name = '', caption = '', type = -1 } = fieldInfo
  const path = layer.path ?? ''
  const [wanted, setWanted] = useState<Method>(methods[0])
  // The read holds on to the method it was started with, so its answer is labelled rightly even
  // when another tab has been pressed meanwhile.
  const [shown] = useRead(
    async () => ({ method: wanted, result: exactText(await count(path, name, wanted)) }),
    [path, name, wanted],
    (error) => tellFailure(words().Prompt.NOT_SUPPORT_STATISTIC, error),
  )
  // The number of before stays under its own name until the next one is known.
  const { method, result } = shown ?? { method: wanted, result: '0.0' }

  const { Map_Attribute, Prompt } = words()
  const line = (title: string, text: string) => (
    <View style={styles.line}>
      <Text style={styles.label}>{title}</Text>
      <Text style={styles.value}>{text}</Text>
    </View>
  )
  // The size of the number follows from its length: 16 characters give 370 / 16, about 23. A short
  // one such as 0.0 would get about 123, so letters(40) caps it.
  return (
    <Container
      headerProps={{
        title: Map_Attribute.ATTRIBUTE_STATISTIC,
        headerRight: (
          <TextBtn
            btnText={Prompt.COMPLETE}
            btnClick={() => NavigationService.goBack('LayerAttributeStatistic')}
          />
        ),
      }}
    >
      <ScrollView
        horizontal
        role="tablist"
        showsHorizontalScrollIndicator={false}
        style={styles.strip}
        contentContainerStyle={styles.chips}
      >
        {methods.map((each) => {
          // Compared with the method of the number on show, not with the wanted one: a pressed tab
          // is marked only when its number is there. Comparing by identity works since both are
          // entries of the same constant list.
          const isCurrent = each === method
          return (
            <Pressable
              key={each.key}
              role="tab"
              aria-selected={isCurrent}
              onPress={() => setWanted(each)}
              style={({ pressed }) => [styles.chip, isCurrent && styles.current, pressed && styles.held]}
            >
              <Text
                style={[
                  styles.chipName,
                  { fontSize: size.fontSize.fontSizeSm },
                  isCurrent && styles.currentName,
                ]}
              >
                {Map_Attribute[each.key]}
              </Text>
            </Pressable>
          )
        })}
      </ScrollView>
      <View role="status" style={styles.result}>
        <Text style={styles.field}>{name}</Text>
        <Text style={styles.method}>{Map_Attribute[method.key]}</Text>
        <Text
          selectable
          style={[styles.number, { fontSize: Math.min(letters(40), oneLine / result.length) }]}
        >
          {result}
        </Text>
      </View>
      {line(Map_Attribute.FIELD_TYPE, LayerUtils.getFieldTypeText(type, GLOBAL.language))}
      {line(Map_Attribute.ALIAS, caption)}
    </Container>
  )
}

/** Divided by its digits, the size at which a number fits into one line of the narrowest phone: broken in two, it is read as two. */
const oneLine = 370

/**
 * Without flexGrow 0 the strip would take a share of the free height, as a ScrollView grows by
 * default. In a line, flexShrink lets a long alias wrap instead of pushing its title aside.
 */
const styles = StyleSheet.create({
  strip: { flexGrow: 0, borderBottomWidth: 1, borderBottomColor: look.line },
  chips: { padding: 10, gap: 8 },
  chip: {
    minHeight: 44,
    paddingHorizontal: 16,
    borderRadius: 22,
    justifyContent: 'center',
    backgroundColor: look.held,
  },
  current: { backgroundColor: color.accent },
  held: { opacity: 0.6 },
  chipName: { color: look.ink },
  currentName: { color: color.item_text_selected, fontWeight: '600' },
  result: { padding: 24, gap: 6, alignItems: 'center' },
  field: { fontSize: letters(20), fontWeight: '600', color: look.ink, textAlign: 'center' },
  method: { fontSize: letters(17), color: look.quiet },
  number: {
    fontWeight: '600',
    color: look.ink,
    textAlign: 'center',
    overflowWrap: 'anywhere',
  },
  line: {
    minHeight: 52,
    paddingHorizontal: 16,
    gap: 16,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderTopWidth: 1,
    borderTopColor: look.line,
  },
  label: { fontSize: letters(17), color: look.quiet },
  value: { flexShrink: 1, fontSize: letters(17), color: look.ink, textAlign: 'right' },
})
