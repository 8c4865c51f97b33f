/*
 * Shows the layers that were taken out of the cut list as rows to tick, and passes the names of
 * the ticked ones on when the user confirms. The ticks are kept here, while the layers belong to
 * the parent, which moves them between its lists.
 */
import { type RefObject, useState } from 'react'
import { Image, StyleSheet, Text } from 'react-native'
import { getPublicAssets } from '@/assets'
import type { PopViewHandle } from '@/components'
import { iconOfLayer } from '@/components/layerIcon'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { words } from '@/language'
import { size } from '@/styles'
import { CutPanel } from './CutPanel'
import type { CutLayer } from './cutLayers'

interface MapCutAddLayerProps {
  panel: RefObject<PopViewHandle | null>
  /** Those that were taken out of the list. */
  layers: readonly CutLayer[]
  configAction(names: readonly string[]): void
}

/** Brings layers back into the list. */
export function MapCutAddLayer({ panel, layers, configAction }: MapCutAddLayerProps) {
  // Names in the order of ticking. Cancelling doesn't clear them, so they are still ticked when
  // the panel opens again.
  const [ticked, setTicked] = useState<readonly string[]>([])
  const { icon_check, icon_uncheck } = getPublicAssets().common
  function confirm() {
    configAction(ticked)
    // Without this, a layer that is brought back and later taken out again would appear here
    // already ticked.
    setTicked([])
  }
  function tick(name: string) {
    // Taking the name out shows whether it was there. With A and B ticked, pressing A leaves the
    // shorter list B, which is kept; pressing C leaves both, so C is added.
    const others = ticked.filter((each) => each !== name)
    setTicked(others.length < ticked.length ? others : [...ticked, name])
  }
  // The whole row acts as the check box, for touch and for screen readers; the icon merely
  // pictures its state.
  return (
    <CutPanel panel={panel} title={words().Analyst_Labels.ADD} onConfirm={confirm}>
      {layers.map((layer) => {
        const isTicked = ticked.includes(layer.name)
        return (
          <ListRow
            key={layer.name}
            role="checkbox"
            aria-checked={isTicked}
            aria-label={layer.caption}
            onPress={() => tick(layer.name)}
          >
            <Image source={isTicked ? icon_check : icon_uncheck} style={styles.icon} />
            <Image source={iconOfLayer(layer)} style={styles.icon} />
            <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>{layer.caption}</Text>
          </ListRow>
        )
      })}
    </CutPanel>
  )
}

const styles = StyleSheet.create({
  icon: { width: 30, height: 30 },
  text: { flex: 1, color: look.ink, textAlign: 'left' },
})
