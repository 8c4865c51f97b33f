import { Fragment, type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react'
import {
  Pressable,
  ScrollView,
  type ScrollViewProps,
  type StyleProp,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native'
import type { Picture } from '@/assets'
import { MTBtn } from '@/components/Button/MTBtn'
import { look } from '@/components/look'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { PopBtn } from './PopBtn'

/** Marks an operation as the active one, or takes the mark away; with true no operation keeps it. Answers whether it has it now. */
export type Toggle = (isOver?: boolean) => boolean

export interface Press {
  data?: Operation | Category
  index?: number
  callback: Toggle
}

export interface Operation {
  key: string
  /** Of a button with a picture; another one shows its key. */
  title?: string
  image?: Picture
  selectedImage?: Picture
  size?: 'large' | 'normal' | 'small'
  selectMode?: 'normal' | 'flash'
  action?(press: Press): unknown
}

export interface Category {
  key: string
  /** The key by default. */
  title?: string
  operations?: readonly Operation[]
  action?(press: Press): unknown
}

export interface PopBtnSectionListHandle {
  /** The owner's properties say what is shown, whatever is set here. */
  setCurrentOption(operation: Operation | Category): void
  clearOperationRefs(): void
  /** Properties for what lies below the tabs. A height counts with the tabs, and is made smaller by them. */
  setGridListProps(props: GridListProps): void
}
export type GridListProps = Omit<ScrollViewProps, 'style'> & { style?: ViewStyle }

interface Props {
  ref?: Ref<PopBtnSectionListHandle>
  data: readonly Category[]
  currentIndex?: number
  /** The category whose operations are offered. */
  currentOperation?: Category
  subPopShow?: boolean
  operationAction?(tapped: { item: Category; index: number }): void
  columns?: number
  subLeft?: ReactNode
  subRight?: ReactNode
  /** Of the lines between the rows, in design units; below 0 they are thin and grey. */
  separatorWidth?: number
  separatorColor?: string
  style?: StyleProp<ViewStyle>
}

/** Kinds of operations. Whether one has a picture says which of them it is. */
PopBtnSectionList.SubBtnType = { IMAGE_BTN: 'imageBtn', TEXT_BTN: 'textBtn' } as const

const tabHeight = scaleSize(80)

/** So many operations stand side by side where nobody says it. */
export const useColumns = (): number => Math.max(4, Math.floor(useWindowDimensions().width / 160))

/** Categories, and below them what the current one offers. The owner says which one that is. */
export function PopBtnSectionList({ ref, data, currentIndex, currentOperation, ...props }: Props) {
  const { columns = 1, separatorWidth = scaleSize(20), separatorColor = 'transparent' } = props
  const [grid, setGrid] = useState<GridListProps>()
  const [active, setActive] = useState('')
  /** Operations ask and answer before anything is drawn anew. */
  const activeNow = useRef('')

  useImperativeHandle(ref, () => ({
    setCurrentOption() {},
    clearOperationRefs() {},
    setGridListProps(next) {
      if (typeof next.style?.height === 'number') next.style.height -= tabHeight
      setGrid(next)
    },
  }))
  const toggleOf =
    (key: string): Toggle =>
    (isOver) => {
      activeNow.current = isOver || key === activeNow.current ? '' : key
      setActive(activeNow.current)
      return activeNow.current !== ''
    }

  // Most of the map stays in sight, however much there is to choose from.
  const { height } = useWindowDimensions()
  const operations = currentOperation?.operations ?? []
  const rows = Array.from({ length: Math.ceil(operations.length / columns) }, (_, row) =>
    operations.slice(row * columns, (row + 1) * columns),
  )
  const line =
    separatorWidth < 0
      ? { width: 1, backgroundColor: look.line }
      : { width: scaleSize(separatorWidth), backgroundColor: separatorColor }
  return (
    <View style={props.style ?? styles.list}>
      <ScrollView horizontal role="tablist" contentContainerStyle={styles.tabs}>
        {data.map((item, index) => (
          <PopCategoryBtn
            key={item.key}
            title={item.title ?? item.key}
            selected={index === currentIndex}
            btnClick={() => props.operationAction?.({ item, index })}
          />
        ))}
      </ScrollView>
      {currentOperation && props.subPopShow && (
        <View style={styles.below}>
          {props.subLeft}
          {rows.length > 0 && (
            <ScrollView {...grid} style={[styles.grid, { maxHeight: height * 0.35 }, grid?.style]}>
              {rows.map((row, place) => (
                <Fragment key={row[0]?.key}>
                  {place > 0 && <View style={[styles.separator, line]} />}
                  <View style={styles.row}>
                    {row.map((operation) => (
                      <View key={operation.key} style={[styles.cell, { width: `${100 / columns}%` }]}>
                        <OperationBtn
                          data={operation}
                          selected={operation.key === active}
                          callback={toggleOf(operation.key)}
                        />
                      </View>
                    ))}
                  </View>
                </Fragment>
              ))}
            </ScrollView>
          )}
          {props.subRight}
        </View>
      )}
    </View>
  )
}

function OperationBtn({ data, selected, callback }: Press & { data: Operation; selected: boolean }) {
  const press = () => data.action?.({ data, callback })
  if (!data.image) return <PopBtn title={data.key} selected={selected} btnClick={press} />
  const { title, image, selectedImage, selectMode } = data
  return (
    <MTBtn
      {...{ title, image, selectedImage, selectMode, selected }}
      size={data.size}
      textColor={selected ? color.accent : undefined}
      style={selected && styles.active}
      onPress={press}
    />
  )
}

interface CategoryProps {
  title: string
  selected: boolean
  btnClick(): void
}

function PopCategoryBtn({ title, selected, btnClick }: CategoryProps) {
  return (
    <Pressable role="tab" aria-selected={selected} onPress={btnClick} style={styles.tab}>
      <Text
        style={[styles.title, { fontSize: size.fontSize.fontSizeLg }, selected && { color: color.accent }]}
      >
        {title}
      </Text>
      <View style={[styles.line, selected && { backgroundColor: color.accent }]} />
    </Pressable>
  )
}

const styles = StyleSheet.create({
  list: { backgroundColor: look.surface },
  tabs: { minWidth: '100%', minHeight: tabHeight },
  tab: {
    flexGrow: 1,
    minHeight: 48,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { color: look.ink },
  line: { height: 3, marginTop: 4, alignSelf: 'stretch' },
  below: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  grid: {
    flex: 1,
    paddingVertical: 8,
    borderTopWidth: 1,
    borderColor: look.line,
  },
  row: { flexDirection: 'row' },
  separator: { height: scaleSize(20), alignSelf: 'center' },
  cell: { alignItems: 'center' },
  active: { backgroundColor: look.held },
})
