/*
 * Lays a full-size page over its parent, on which each pair of control points has four coordinate
 * fields. It holds no state: texts come from `rows`, and each keystroke goes out through
 * `onChange` as a whole new row made by `withTyped`. The parent has to store that row and pass it
 * back, or the field returns to its old text. Deleting and picking a point again are likewise only
 * reported, by the row's place.
 */
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native'
import { Container, EmptyView, TextBtn } from '@/components'
import { markText } from '@/components/Input/markText'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { fieldLook, look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'
import {
  type ControlPointRow,
  coordinateText,
  type PointSide,
  type TypedPoint,
  withTyped,
} from './controlPointRows'

interface ControlPointListProps {
  /**
   * The place in this array identifies a row everywhere: it is the React key, it selects the entry
   * of `errors`, and it is what the callbacks receive. After a deletion later rows move up and
   * take lower numbers, so the parent must keep `errors` in step.
   */
  rows: readonly ControlPointRow[]
  /** How far each pair is off; empty where nothing can be said. */
  errors: readonly string[]
  /**
   * Gets the complete row rather than the changed axis, so the parent can put it in place of the
   * old one.
   */
  onChange(index: number, row: ControlPointRow): void
  onDelete(index: number): void
  /**
   * Passes the row as a whole; which of its two points is meant isn't said here.
   */
  onReselect(index: number): void
  /**
   * Leaves through the header's back action. Edits have already been reported by then, so undoing
   * them would be up to the parent.
   */
  onBack(): void
  onConfirm(): void
}

/**
 * Gives both the property to read in a point and, in capitals, the end of a field's label.
 */
const axes: (keyof TypedPoint)[] = ['x', 'y']

/** All pairs with their coordinates, to be typed. */
export function ControlPointList({ rows, errors, onBack, onConfirm, ...act }: ControlPointListProps) {
  const { Analyst_Labels } = words()
  // The order here is the order of the fields: original X, original Y, target X, target Y. A side
  // may still lack its point, which is why the field reads it with `?.`.
  const sides: [PointSide, string][] = [
    ['originalPoint', Analyst_Labels.REGISTRATION_ORIGINAL],
    ['targetPoint', Analyst_Labels.REGISTRATION_TAREGT],
  ]
  // Read on each render, whereas the style sheet below is built once on loading.
  const text = { fontSize: size.fontSize.fontSizeMd }
  return (
    <View style={styles.over}>
      <Container
        showFullInMap
        headerProps={{
          title: Analyst_Labels.REGISTRATION_POINTS_DETAIL,
          backAction: onBack,
          headerRight: <TextBtn btnText={Analyst_Labels.CONFIRM} btnClick={onConfirm} />,
        }}
      >
        {rows.length === 0 && <EmptyView />}
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.rows}>
          {rows.map((row, index) => {
            // People count from 1: the row at place 0 is shown as number 1.
            const title = `${Analyst_Labels.REGISTRATION_ENUMBER}${index + 1}`
            return (
              <View key={index} role="group" aria-label={title} style={styles.row}>
                <View style={styles.head}>
                  <View style={styles.titles}>
                    <Text style={[styles.title, text]}>{title}</Text>
                    <Text style={[styles.error, text]}>{errors[index] && `± ${errors[index]}`}</Text>
                  </View>
                  <View style={styles.buttons}>
                    <TextBtn btnText={Analyst_Labels.DELETE} btnClick={() => act.onDelete(index)} />
                    <TextBtn
                      btnText={Analyst_Labels.REGISTRATION_RESELECT_POINT}
                      btnClick={() => act.onReselect(index)}
                    />
                  </View>
                </View>
                <View style={styles.fields}>
                  {sides.flatMap(([side, name]) =>
                    axes.map((axis) => {
                      // Also the key within the row, so the names of the two sides must differ.
                      const label = name + axis.toUpperCase()
                      return (
                        <View key={label} style={styles.field}>
                          <Text style={[styles.label, { fontSize: size.fontSize.fontSizeSm }]}>{label}</Text>
                          <TextInput
                            value={coordinateText(row[side]?.[axis])}
                            aria-label={`${label} ${index + 1}`}
                            keyboardType={numberKeyboard}
                            onFocus={markText}
                            onChangeText={(typed) => act.onChange(index, withTyped(row, side, axis, typed))}
                            style={[styles.input, { fontSize: Math.max(16, size.fontSize.fontSizeMd) }]}
                          />
                        </View>
                      )
                    }),
                  )}
                </View>
              </View>
            )
          })}
        </ScrollView>
      </Container>
    </View>
  )
}

/**
 * `over` stretches to all edges of its parent and lies above its siblings. Fields start at a width
 * of 150 and grow, so how many stand side by side depends on the room. `input` keeps left-to-right
 * writing, so a minus sign stays before its number in right-to-left languages too.
 */
const styles = StyleSheet.create({
  over: { position: 'absolute', inset: 0, zIndex: 10000 },
  rows: { width: '100%', maxWidth: 900, alignSelf: 'center' },
  row: { padding: 12, gap: 8, borderBottomWidth: 1, borderBottomColor: look.line },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8 },
  titles: { flexGrow: 1, flexDirection: 'row', flexWrap: 'wrap', columnGap: 8 },
  buttons: { marginStart: -8, flexDirection: 'row', flexWrap: 'wrap', columnGap: 8 },
  title: { color: look.ink, fontWeight: '600' },
  error: { color: look.alarm, fontVariant: ['tabular-nums'], textAlign: 'left' },
  fields: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  field: { flexGrow: 1, flexBasis: 150, gap: 2 },
  label: { color: look.quiet, textAlign: 'left' },
  input: {
    ...fieldLook,
    height: 44,
    paddingHorizontal: 10,
    fontVariant: ['tabular-nums'],
    writingDirection: 'ltr',
  },
})
