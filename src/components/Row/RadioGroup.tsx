/*
 * Lays out radios in rows and keeps the index of the one that is chosen, or -1 for none. Each
 * Radio gets its index and whether it is the current one; its press comes back through choose,
 * which moves the index and then tells the owner. The other radios learn of it through their
 * selected prop. Key presses go to arrowKeys, and the radio it returns is clicked, so keys and
 * taps take the same path.
 */
import { Fragment, type ReactNode, useState } from 'react'
import { View } from 'react-native'
import { scaleSize } from '@/utils/screen'
import { arrowKeys } from '../arrowKeys'
import { rowsOf } from '../rowsOf'
import { Radio, type RadioProps, type RadioRecord, type RadioValue } from './Radio'

/**
 * In the group, onPress, onSubmitEditing, onFocus and onBlur of an item are replaced by those of
 * the group. An item's onChangeText is passed on to its radio.
 */
export interface RadioItem extends Omit<RadioProps, 'ref' | 'index' | 'selected' | 'selectable'> {
  title: string
  value: RadioValue
}

export interface RadioGroupProps {
  data?: readonly RadioItem[]
  /** Radios side by side. */
  column?: number
  /** The value of the first choice; one that no item has chooses none. */
  defaultValue?: RadioValue
  disable?: boolean
  /** Design units between the rows. */
  separatorHeight?: number
  /** Drawn just before the radio of the item. */
  renderRadio?: (item: { data: RadioItem; index: number }) => ReactNode
  getSelected?: (radio: RadioRecord) => void
  onSubmitEditing?: (radio: RadioRecord) => void
  onFocus?: (radio: RadioRecord) => void
  onBlur?: (radio: RadioRecord) => void
  /** What is chosen. */
  'aria-label'?: string
}

const nothing: readonly RadioItem[] = []

/** Choices of which one holds. */
export function RadioGroup(props: RadioGroupProps) {
  const { data = nothing, column = 2, defaultValue = -1, disable = false, separatorHeight = 20 } = props
  // Gives -1 when no item has the value, and no radio has that index. The comparison is strict:
  // the text "1" doesn't find the number 1.
  const indexOf = (value: RadioValue) => data.findIndex((item) => item.value === value)
  const [current, setCurrent] = useState(() => indexOf(defaultValue))
  const [lastDefault, setLastDefault] = useState(defaultValue)
  // A new default replaces the user's choice at once, during the render, and the stored copy keeps
  // this from repeating. New data with the same default leaves the chosen index as it is.
  if (lastDefault !== defaultValue) {
    setLastDefault(defaultValue)
    setCurrent(indexOf(defaultValue))
  }

  function choose(radio: RadioRecord) {
    if (radio.index === current) return
    setCurrent(radio.index ?? -1)
    props.getSelected?.(radio)
  }
  return (
    <View
      role="radiogroup"
      aria-label={props['aria-label']}
      onKeyDown={(event) => arrowKeys(event, '[role="radio"]')?.click()}
      style={{ gap: scaleSize(separatorHeight), flexGrow: 1 }}
    >
      {rowsOf(data, column).map((row, rowIndex) => (
        <View key={rowIndex} style={{ flexDirection: 'row', gap: 8 }}>
          {row.map((item, place) => {
            // Counts through the whole data: with two columns, the second radio of the second row
            // has 1 * 2 + 1 = 3. It must match the order in data, since indexOf counts there.
            const index = rowIndex * column + place
            return (
              <Fragment key={index}>
                {props.renderRadio?.({ data: item, index })}
                <Radio
                  {...item}
                  index={index}
                  selected={index === current}
                  selectable={!disable}
                  onPress={choose}
                  onSubmitEditing={props.onSubmitEditing}
                  onFocus={props.onFocus}
                  onBlur={props.onBlur}
                />
              </Fragment>
            )
          })}
        </View>
      ))}
    </View>
  )
}
