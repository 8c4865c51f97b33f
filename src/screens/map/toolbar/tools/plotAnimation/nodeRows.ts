/*
 * Describes, as data, which fields of an animation node can be edited for each kind, so that a
 * form can be built from the rows. A row names the field, its title and the sort of input it
 * needs. Rows that matter only while a switch is on point to that switch by its key.
 */
import { PlotAnimationKind } from '@/bridge/EngineBridge'
import type { LanguagePack } from '@/language'

type Text = keyof LanguagePack['Map_Plotting']

/** One thing that a node of some kind says, and the switch that has to be on for it. */
export interface NodeRow {
  /**
   * Also what another row's "when" refers to, so renaming the key of a switch means changing the
   * rows that depend on it.
   */
  key: string
  title: Text
  type: 'number' | 'switch' | 'color' | 'angle'
  /** Of numbers; 1 when absent. */
  step?: number
  most?: number
  /**
   * The key of a switch row in the same list. Absent for rows that depend on no switch.
   */
  when?: string
}

/**
 * Builds the three rows of one changing attribute: a switch, then a start and an end that depend
 * on it. With 'lineWidthAttr', 'LineWidth' and 'LINE_WIDTH' the keys are lineWidthAttr,
 * startLineWidth and endLineWidth, and the last title is ANIMATION_ATTRIBUTE_LINE_WIDTH_END. The
 * casts keep the compiler from checking these joined titles, so a new attribute needs its three
 * texts in the language pack.
 */
const change = (switchKey: string, what: string, text: string, type: 'number' | 'color'): NodeRow[] => [
  { key: switchKey, title: `ANIMATION_ATTRIBUTE_${text}` as Text, type: 'switch' },
  { key: `start${what}`, title: `ANIMATION_ATTRIBUTE_${text}_START` as Text, type, when: switchKey },
  { key: `end${what}`, title: `ANIMATION_ATTRIBUTE_${text}_END` as Text, type, when: switchKey },
]

/**
 * WAY is left out: it has no rows, and looking it up in the table gives undefined.
 */
const { BLINK, ATTRIBUTE, SHOW, ROTATE, SCALE, GROW } = PlotAnimationKind

/** What can be edited of each kind, beside the name and the times that all have. */
export const nodeRows: Readonly<Record<number, { title: Text; rows: readonly NodeRow[] }>> = {
  [BLINK]: {
    title: 'ANIMATION_BLINK',
    rows: [
      { key: 'blinkAnimationReplaceStyle', title: 'ANIMATION_BLINK_REPLACE', type: 'switch' },
      {
        key: 'blinkAnimationStartColor',
        title: 'ANIMATION_BLINK_START_COLOR',
        type: 'color',
        when: 'blinkAnimationReplaceStyle',
      },
      {
        key: 'blinkAnimationReplaceColor',
        title: 'ANIMATION_BLINK_REPLACE_COLOR',
        type: 'color',
        when: 'blinkAnimationReplaceStyle',
      },
    ],
  },
  [ATTRIBUTE]: {
    title: 'ANIMATION_ATTRIBUTE',
    rows: [
      ...change('lineWidthAttr', 'LineWidth', 'LINE_WIDTH', 'number'),
      ...change('lineColorAttr', 'LineColor', 'LINE_COLOR', 'color'),
      ...change('surroundLineWidthAttr', 'SurroundLineWidth', 'SURROUND_LINE_WIDTH', 'number'),
      ...change('surroundLineColorAttr', 'SurroundLineColor', 'SURROUND_LINE_COLOR', 'color'),
    ],
  },
  [SHOW]: {
    title: 'ANIMATION_SHOW',
    rows: [
      { key: 'showState', title: 'ANIMATION_SHOW_STATE', type: 'switch' },
      { key: 'showEffect', title: 'ANIMATION_SHOW_EFFECT', type: 'switch' },
    ],
  },
  [ROTATE]: {
    title: 'ANIMATION_ROTATE',
    rows: [
      { key: 'startAngle', title: 'ANIMATION_ROTATE_START_ANGLE', type: 'angle' },
      { key: 'endAngle', title: 'ANIMATION_ROTATE_END_ANGLE', type: 'angle' },
    ],
  },
  [SCALE]: {
    title: 'ANIMATION_SCALE',
    rows: [
      { key: 'startScale', title: 'ANIMATION_SCALE_START_SCALE', type: 'number' },
      { key: 'endScale', title: 'ANIMATION_SCALE_END_SCALE', type: 'number' },
    ],
  },
  [GROW]: {
    title: 'ANIMATION_GROW',
    rows: [
      { key: 'startLocation', title: 'ANIMATION_SCALE_START_SCALE', type: 'number', step: 0.1, most: 1 },
      { key: 'endLocation', title: 'ANIMATION_SCALE_END_SCALE', type: 'number', step: 0.1, most: 1 },
    ],
  },
}
