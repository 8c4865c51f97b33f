/*
 * Shows the attributes of one object as a read-only table, one line for each attribute with its
 * name in front, or a notice when there are none. The data comes from the store, so the page
 * follows it without asking the engine itself.
 */
import { getPublicAssets } from '@/assets'
import { InfoView } from '@/components'
import { words } from '@/language'
import { useStore } from '@/store'
import type { TableCell } from '../layers/attributePages'
import { Grid } from '../layers/table/Grid'
import { ScenePage, type SceneTabProps } from './ScenePage'

/** What is known of the object that was touched last in the scene. */
export function LayerAttribute3D(_: SceneTabProps) {
  // Only the first row is used. When the list is empty, the default stands in and its length of 0
  // leads to the notice.
  const [row = []] = useStore(({ layers }) => layers.attributes.data)
  const { NAME, ATTRIBUTE } = words().Map_Label
  return (
    <ScenePage tab={2}>
      {row.length > 0 ? (
        <Grid
          aria-label={ATTRIBUTE}
          title={NAME}
          firstWidth={150}
          columns={[{ title: ATTRIBUTE, at: 0 }]}
          rowCount={row.length}
          isReadOnly
          lineAt={(index) => ({ title: row[index]!.name, cells: [row[index] as TableCell] })}
        />
      ) : (
        <InfoView
          image={getPublicAssets().attribute.info_no_attribute}
          title={words().Prompt.NO_ATTRIBUTES}
        />
      )}
    </ScenePage>
  )
}
