/*
 * Describes range, unique and label themes together with the items they consist of. Operations
 * that several item classes share are written once as fragments and spread into each class. A
 * theme comes from `makeDefault`, `createObjClone` or, for labels, `createObj`, and `getItem`
 * leads from a range or unique theme to its items.
 */
import type { ClassTable } from '../makeClasses'

/**
 * Spread into the range, unique and label items alike, so an operation added here appears on all
 * three. In a class, a key written after the spread would replace the one from here.
 */
const item = {
  getCaption: { answers: '*' },
  setCaption: {},
  isVisible: { answers: '*' },
  setVisible: {},
  toString: { answers: '*' },
} as const
/**
 * For items drawn with a `GeoStyle`, which are the range and unique ones. Label items spell out
 * their own pair because theirs is a `TextStyle`, passed by another id field.
 */
const looks = {
  getStyle: { makes: 'GeoStyle', answers: '*' },
  setStyle: { takes: ['_OVGeoStyleId'] },
} as const
/**
 * Shared by range and label items, which cover a stretch of values. A unique item stands for a
 * single value and has `getUnique` and `setUnique` instead.
 */
const span = { getEnd: { answers: '*' }, setEnd: {}, setStart: {} } as const

/** Themes and their classes. */
export const themes = {
  ThemeRangeItem: {
    operations: {
      createObj: { free: true, makes: 'ThemeRangeItem', answers: '*' },
      ...item,
      ...looks,
      ...span,
    },
  },
  ThemeUniqueItem: {
    operations: {
      createObj: { free: true, makes: 'ThemeUniqueItem', answers: '*' },
      ...item,
      ...looks,
      getUnique: { answers: '*' },
      setUnique: {},
    },
  },
  ThemeLabelItem: {
    operations: {
      createObj: { free: true, makes: 'ThemeLabelItem', answers: '*' },
      ...item,
      getStyle: { makes: 'TextStyle', answers: '*' },
      setStyle: { takes: ['_OVTextStyleId'] },
      ...span,
    },
  },
  ThemeUnique: {
    operations: {
      createObjClone: { free: true, takes: ['_OVThemeUniqueId'], makes: 'ThemeUnique', answers: '*' },
      makeDefault: { free: true, takes: ['_OVDatasetVectorId', '', ''], makes: 'ThemeUnique', answers: '*' },
      getCount: { answers: '*' },
      getItem: { makes: 'ThemeUniqueItem', answers: '*' },
      add: { takes: ['_OVThemeUniqueItemId'], answers: '*' },
      remove: { answers: '*' },
      getUniqueExpression: { answers: '*' },
    },
  },
  ThemeRange: {
    operations: {
      createObjClone: { free: true, takes: ['_OVThemeRangeId'], makes: 'ThemeRange', answers: '*' },
      makeDefault: {
        free: true,
        takes: ['_OVDatasetVectorId', '', '', '', ''],
        makes: 'ThemeRange',
        answers: '*',
      },
      getCount: { answers: '*' },
      getItem: { makes: 'ThemeRangeItem', answers: '*' },
      getRangeExpression: { answers: '*' },
      getRangeMode: { answers: '*' },
      getCustomInterval: { answers: '*' },
      getPrecision: { answers: '*' },
      setPrecision: {},
    },
  },
  ThemeLabel: {
    operations: {
      createObj: { free: true, makes: 'ThemeLabel', answers: '*' },
      createObjClone: { free: true, takes: ['_OVThemeLabelId'], makes: 'ThemeLabel', answers: '*' },
      getLabelExpression: { answers: '*' },
      setLabelExpression: {},
      getStyle: { makes: 'TextStyle', answers: '*' },
      setStyle: { takes: ['_OVTextStyleId'] },
    },
  },
} as const satisfies Record<string, ClassTable>
