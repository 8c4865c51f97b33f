/*
 * Ties each kind of plot animation to its title and icon, and lists which kinds suit a symbol on
 * one point and one over several. The table of looks is the source of the Kind type, so a kind
 * listed for a class of symbol must have a look first.
 */
import { getThemeAssets } from '@/assets'
import { PlotAnimationKind, PlotAnimationStartMode } from '@/bridge/EngineBridge'
import { type LanguagePack, words } from '@/language'

type Text = keyof LanguagePack['Map_Plotting']

const { WAY, BLINK, ATTRIBUTE, SHOW, ROTATE, SCALE, GROW } = PlotAnimationKind

const looks = {
  [WAY]: ['PLOTTING_ANIMATION_WAY', 'plot_animation_grow'],
  [BLINK]: ['PLOTTING_ANIMATION_BLINK', 'plot_animation_appear'],
  [ATTRIBUTE]: ['PLOTTING_ANIMATION_ATTRIBUTE', 'plot_animation_arcs'],
  [SHOW]: ['PLOTTING_ANIMATION_SHOW', 'plot_animation_shrink'],
  [ROTATE]: ['PLOTTING_ANIMATION_ROTATE', 'plot_animation_fade_in'],
  [SCALE]: ['PLOTTING_ANIMATION_SCALE', 'plot_animation_fade_out'],
  [GROW]: ['PLOTTING_ANIMATION_GROW', 'plot_animation_flash'],
} as const satisfies Record<number, readonly [Text, string]>

export type Kind = keyof typeof looks

/** By the class of a plot symbol: on one point, or over several. */
export const kindsOf: Readonly<Record<number, readonly Kind[]>> = {
  1: [WAY, BLINK, ATTRIBUTE, SHOW, ROTATE, SCALE],
  2: [WAY, BLINK, ATTRIBUTE, SHOW, GROW],
}

/**
 * Words and assets are fetched at each call, not once at load, so a title follows the language
 * that is set when it is drawn.
 */
export function lookOf(kind: Kind) {
  const [text, icon] = looks[kind]
  return { title: words().Map_Plotting[text], image: getThemeAssets().plot[icon] }
}

const { START_FOLLOW_LAST, POINT_START, START_TOGETHER_LAST } = PlotAnimationStartMode

/**
 * The satisfies clause checks each text key against the language pack.
 */
export const startModes = [
  [START_FOLLOW_LAST, 'PLOTTING_ANIMATION_FLLOW_LAST'],
  [POINT_START, 'PLOTTING_ANIMATION_CLICK_START'],
  [START_TOGETHER_LAST, 'PLOTTING_ANIMATION_TOGETHER_LAST'],
] as const satisfies [number, Text][]
