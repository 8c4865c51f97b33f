import type { Style } from './style'

/** Calm colours that stay apart from each other on paper-white and on satellite pictures. */
const colors = ['#2F6FA7', '#C8553D', '#3E8E63', '#8A5AA5', '#C9922B', '#2A8C93', '#B04B79', '#6B7A3A']

/** How the n-th layer of a map looks until somebody styles it. */
export function defaultStyle(n: number): Style {
  const color = colors[n % colors.length]
  return {
    marker: { symbol: 0, size: 2.8, color, angle: 0, opacity: 1 },
    line: { symbol: 0, width: 0.4, color, opacity: 1 },
    fill: { symbol: 0, color, back: null, opacity: 0.35 },
    text: {
      font: 'sans-serif',
      size: 3,
      color: '#26313A',
      angle: 0,
      bold: false,
      italic: false,
      underline: false,
      strikeout: false,
      shadow: false,
      outline: true,
    },
  }
}
