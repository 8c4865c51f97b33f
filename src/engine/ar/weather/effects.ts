/** What falls or drifts in an effect. Lengths are shares of the picture's shorter side, times are seconds. */
export interface Effect {
  count: number
  size: [least: number, most: number]
  /** For each second: down, and to the right. */
  fall: [number, number]
  drift: number
  /** How far each swings to both sides. */
  sway: number
  spins: boolean
  colors: readonly string[]
  shape: 'flake' | 'star' | 'petal' | 'leaf' | 'drop' | 'cloud'
  /** Lights up now and then. */
  flashes?: boolean
}

/** By the names of their films. */
export const effects: Readonly<Record<string, Effect>> = {
  SpringFlower: {
    count: 60,
    size: [0.02, 0.045],
    fall: [0.08, 0.16],
    drift: 0.04,
    sway: 0.05,
    spins: true,
    colors: ['#FFC9DE', '#FFE3EE', '#FF9DC1'],
    shape: 'petal',
  },
  CloudLightening: {
    count: 220,
    size: [0.04, 0.07],
    fall: [1.6, 2.2],
    drift: -0.15,
    sway: 0,
    spins: false,
    colors: ['#DCEBFFB0'],
    shape: 'drop',
    flashes: true,
  },
  AutumnLeave: {
    count: 45,
    size: [0.04, 0.08],
    fall: [0.12, 0.22],
    drift: 0.05,
    sway: 0.08,
    spins: true,
    colors: ['#D9772B', '#B8431F', '#E3A72F', '#8F5A24'],
    shape: 'leaf',
  },
  Snow: {
    count: 220,
    size: [0.006, 0.02],
    fall: [0.1, 0.28],
    drift: 0.03,
    sway: 0.03,
    spins: false,
    colors: ['#FFFFFFE6', '#FFFFFF99'],
    shape: 'flake',
  },
  CartoonSnow: {
    count: 50,
    size: [0.04, 0.09],
    fall: [0.08, 0.16],
    drift: 0,
    sway: 0.05,
    spins: true,
    colors: ['#FFFFFF', '#D8F0FF'],
    shape: 'star',
  },
  Clouds: {
    count: 12,
    size: [0.35, 0.7],
    fall: [0, 0],
    drift: 0.03,
    sway: 0.01,
    spins: false,
    colors: ['#FFFFFF66', '#F2F6FA80'],
    shape: 'cloud',
  },
}
