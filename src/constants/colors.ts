import { OCartography, OMap } from '@/bridge/EngineBridge'
import { GLOBAL } from '@/utils/GLOBAL'

export interface ColorTableEntry {
  key: string
  /** Gives the colour to the engine. */
  action?: () => unknown
  size: 'large'
  /** Written on the swatch. */
  text?: string
  background: string
}

/** The swatches that the map tools offer, in the order of their grid; four colours stand twice. */
export const colors = `
  #FFFFFF #000000 #F0EDE1 #1E477C #4982BC #00A1E9 #803000 #BD5747 #36E106 #9CBB58 #8364A1 #4AADC7 #F89746 #E7A700 #E7E300 #D33248
  #F1F1F1 #7D7D7D #DDD9C3 #C9DDF0 #DBE4F3 #BCE8FD #E5C495 #F4DED9 #DBE9CE #EBF4DE #E5E1ED #DDF0F3 #FDECDC #FFE7C4 #FDFACA #F09CA0
  #D7D7D7 #585858 #C6B797 #8CB4EA #C1CCE4 #7ED2F6 #B1894F #E7B8B8 #B0D59A #D7E3BD #CDC1D9 #B7DDE9 #FAD6B1 #F5CE88 #FFF55A #EF6C78
  #BFBFBF #3E3E3E #938953 #548ED4 #98B7D5 #00B4F0 #9A6C34 #D79896 #7EC368 #C5DDA5 #B1A5C6 #93CDDD #F9BD8D #F7B550 #FFF100 #E80050
  #A6A6A7 #2D2D2B #494428 #1D3A5F #376192 #00A1E9 #825320 #903635 #13B044 #76933C #5E467C #31859D #E46C07 #F39900 #B7AB00 #A50036
  #979D99 #0C0C0C #1C1A10 #0C263D #1D3A5F #005883 #693904 #622727 #005E14 #4F6028 #3E3050 #245B66 #974805 #AD6A00 #8B8100 #7C0022
  #F0DCBE #F2B1CF #D3FFBF #00165F #6673CB #006EBF #89CF66 #70A900 #13B044 #93D150 #70319F #00B4F0 #D38968 #FFBF00 #FFFF00 #C10000
  #F0F1A6 #FF0000
`
  .trim()
  .split(/\s+/)

/** For what can also have no colour at all. */
export const colorsWithNull = ['NULL', ...colors]

const table = (act: (colour: string) => unknown): ColorTableEntry[] =>
  colors.map((colour) => ({ key: colour, action: () => act(colour), size: 'large', background: colour }))

/** Sets a colour of the layer that is current when a swatch is tapped; nobody waits for the engine's answer. */
const forLayer = (set: (colour: string, layer: string) => unknown) => (colour: string) => {
  if (GLOBAL.currentLayer) set(colour, GLOBAL.currentLayer.name)
}

const withNone = (act: (colour: string) => unknown): ColorTableEntry[] => [
  { key: '#FFFFFF', action: () => act('NULL'), size: 'large', text: 'NULL', background: '#FFFFFF' },
  ...table(act),
]

export const pointColorSet = table(forLayer((colour, layer) => OCartography.setMarkerColor(colour, layer)))
export const regionBeforeColorSet = withNone(
  forLayer((colour, layer) => OCartography.setFillForeColor(colour, layer)),
)
export const regionBorderColorSet = withNone(
  forLayer((colour, layer) => OCartography.setFillBorderColor(colour, layer)),
)
export const mapBackGroundColor = table((colour) => OMap.setMapBackgroundColor(colour))
export const legendColor: ColorTableEntry[] = colors.map((colour) => ({
  key: colour,
  size: 'large',
  background: colour,
}))
