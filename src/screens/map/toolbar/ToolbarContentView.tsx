import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { glide, wantsCalm } from '@/components/glide'
import { isAcross, useDevice } from '@/components/useDevice'
import type { ToolbarType } from '@/constants/ToolbarType'
import type { ToolbarItem } from './FunctionModule'
import type { ToolBarShell, ToolbarState } from './ToolBarShell'
import { ToolbarTableList } from './ToolbarTableList'

export interface ContentProps {
  shell: ToolBarShell
  state: ToolbarState
}

/** What the box shows for each kind of container. Any other kind is a table. */
const contents: Partial<Record<ToolbarType, (props: ContentProps) => ReactNode>> = {}

/** The box above the buttons. It glides to the size that its content needs, or folds. */
export function ToolbarContentView({ shell, state }: ContentProps) {
  const across = isAcross(useDevice())
  const { boxHeight, containerType, customView, animationTime } = state
  const side = across ? 'width' : 'height'
  const content = contents[containerType]
  return (
    <View
      inert={boxHeight === 0}
      style={[
        styles.box,
        glide(side),
        !wantsCalm() && { transitionDuration: `${animationTime}ms` },
        { [side]: boxHeight },
      ]}
    >
      <View style={[across ? styles.across : styles.upright, { [side]: Math.max(boxHeight, state.height) }]}>
        {customView ? (
          customView()
        ) : content ? (
          content({ shell, state })
        ) : (
          <ToolbarTableList shell={shell} state={state} />
        )}
      </View>
    </View>
  )
}

export const itemsOf = ({ data }: ToolbarState) => data as readonly ToolbarItem[]

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  upright: { width: '100%' },
  across: { height: '100%' },
})
