/*
 * Reads one node of an animation, lets its values be changed in a form and writes the whole node
 * back when it is confirmed. AnimationNodeEditView holds the edited copy; the parts of the form
 * keep no state and report changed values through change, which are merged into the latest copy.
 * The rows for a kind of node come from nodeRows, by its animationType. Colours and angles are
 * chosen on pages of their own, whose callbacks end in the same change.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { colorText, OMap, PlotAnimationKind, packedColor } from '@/bridge/EngineBridge'
import { ChoiceList, Container, Input, NumberCounter, TextBtn, UsualTitle } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { SettingRow } from '@/components/Row/SettingRow'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import type { Angle } from './AnimationNodeEditRotateView'
import { NumberRow } from './NumberRow'
import { type NodeRow, nodeRows } from './nodeRows'

interface AnimationNodeEditViewProps {
  /** Place of the node in the animation. */
  index: number
  headerTitle?: string
  btnTitle?: string
  /** Called once the node is written. */
  cb?: () => void
  /** In place of going back. */
  backcb?: () => void
}

/**
 * Name and type are the fields that the form always needs; others are reached by the keys in
 * nodeRows. A field that no row shows stays in the copy and is written back unchanged.
 */
interface EditedNode {
  animationType: number
  name: string
  [more: string]: unknown
}

/** Edits one node of the animation. Nothing is kept before it is confirmed. */
export function AnimationNodeEditView({
  index,
  headerTitle,
  btnTitle,
  cb,
  backcb,
}: AnimationNodeEditViewProps) {
  // The spread makes a new object, so edits don't reach the one that the engine call returned. The
  // index is what the read depends on.
  const [node, , setNode] = useRead<EditedNode>(
    async () => ({ ...(await OMap.getAnimationGoInfo(index)) }),
    [index],
  )

  // Writes the copy and calls cb only after the engine has accepted it. An empty name or a failed
  // write ends with a message, and the typed values stay in the form.
  async function confirm() {
    if (!node) return
    // The name is checked and stored as withoutBlanks returns it, not as it was typed.
    const name = withoutBlanks(node.name)
    if (!name) return Toast.show(words().Prompt.ERROR_INFO_EMPTY)
    try {
      await OMap.modifyAnimationNode(index, { ...node, name })
    } catch (error) {
      // Returning here keeps cb from being called after a failure.
      return tellFailure(words().Prompt.SAVE_FAILED, error)
    }
    cb?.()
  }
  return (
    <Container
      scrollable
      headerProps={{
        title: headerTitle,
        headerOnTop: true,
        backAction: backcb && (() => backcb()),
        headerRight: <TextBtn btnText={btnTitle || words().Prompt.CONFIRM} btnClick={() => void confirm()} />,
      }}
    >
      {node && (
        <NodeForm node={node} change={(values) => setNode((last) => last && { ...last, ...values })} />
      )}
    </Container>
  )
}

/**
 * A change carries only the fields that are new; the owner of the node merges them.
 */
interface FormProps {
  node: EditedNode
  change(values: Partial<EditedNode>): void
}

/**
 * Shows name and times for any node, then the group for its kind. A row with "when" appears only
 * while the field named there is truthy; turning that off hides the row but leaves its value in
 * the node. The choice of direction works with text keys, so "1" is turned back into the number 1
 * before it is stored.
 */
function NodeForm({ node, change }: FormProps) {
  const { Map_Plotting: texts, Map_Main_Menu } = words()
  // Undefined for a type that nodeRows doesn't know; such a node shows only its name and times.
  const own = nodeRows[node.animationType]
  // Makes rows for the two times, which are shown whatever the kind is. They set neither a step
  // nor a highest value.
  const time = (key: string, title: keyof typeof texts): NodeRow => ({ key, title, type: 'number' })
  return (
    <>
      <View role="group" aria-label={texts.ANIMATION_ATTRIBUTE_STR}>
        <UsualTitle title={texts.ANIMATION_ATTRIBUTE_STR} themeColor={look.held} />
        <SettingRow
          title={Map_Main_Menu.ANIMATION_NODE_NAME}
          right={
            <Input
              value={node.name}
              accessibilityLabel={Map_Main_Menu.ANIMATION_NODE_NAME}
              onChangeText={(name) => change({ name })}
              style={styles.name}
            />
          }
        />
        <Field row={time('startTime', 'PLOTTING_ANIMATION_START_TIME')} node={node} change={change} />
        <Field row={time('durationTime', 'PLOTTING_ANIMATION_DURATION')} node={node} change={change} />
      </View>
      {own && (
        <View role="group" aria-label={texts[own.title]}>
          <UsualTitle title={texts[own.title]} themeColor={look.held} />
          {node.animationType === PlotAnimationKind.BLINK && <BlinkPace node={node} change={change} />}
          {node.animationType === PlotAnimationKind.ROTATE && (
            <>
              <UsualTitle title={texts.ANIMATION_ROTATE_DIRECTION} />
              <ChoiceList
                title={texts.ANIMATION_ROTATE_DIRECTION}
                choices={[
                  { key: '0', title: texts.ANIMATION_ROTATE_CLOCKWISE },
                  { key: '1', title: texts.ANIMATION_ROTATE_ANTICLOCKWISE },
                ]}
                chosen={String(node.rotateDirection)}
                onChoose={(direction) => change({ rotateDirection: Number(direction) })}
              />
            </>
          )}
          {own.rows
            .filter(({ when }) => !when || node[when])
            .map((row) => (
              <Field key={row.key} row={row} node={node} change={change} />
            ))}
        </View>
      )}
    </>
  )
}

/**
 * Picks the control by the row's type. The casts below trust the row to match what the node holds
 * under its key, so a new row needs the type of its field.
 */
function Field({ row, node, change }: FormProps & { row: NodeRow }) {
  const { key, type, step, most } = row
  const title = words().Map_Plotting[row.title]
  const value = node[key]
  // Wraps a value under the row's key: 2 for startTime becomes { startTime: 2 }, and the other
  // fields stay as they are.
  const set = (next: unknown) => change({ [key]: next })
  switch (type) {
    case 'number':
      return <NumberRow title={title} value={value as number} step={step} most={most} onChange={set} />
    case 'switch':
      return <SwitchRow title={title} value={value === true} onChange={set} />
    case 'color': {
      // The node keeps a colour as a packed number, while the swatch and the picker need text. The
      // way back is packedColor.
      const defaultColor = colorText(Number(value))
      const choose = () =>
        NavigationService.navigate('ColorPickerPage', {
          defaultColor,
          colorViewType: 'ColorWheel',
          // A colour that can't be packed leaves the old value. The test is for null or undefined,
          // so a packed 0 still counts as a colour.
          cb: (color: string) => set(packedColor(color) ?? value),
        })
      return (
        <SettingRow
          title={title}
          right={<View style={[styles.swatch, { backgroundColor: defaultColor }]} />}
          withArrow
          onPress={choose}
        />
      )
    }
    case 'angle': {
      const angle = value as Angle
      const edit = () =>
        NavigationService.navigate('AnimationNodeEditRotateView', {
          headerTitle: title,
          data: angle,
          // The angle page calls this on confirming but doesn't close itself, so it is closed here
          // before the new angle is set.
          cb(next: Angle) {
            NavigationService.goBack('AnimationNodeEditRotateView')
            set(next)
          },
        })
      // Joined as text, not added: 45 and 5 show as 45.5.
      return <SettingRow title={title} value={`${angle.x}.${angle.y}`} withArrow onPress={edit} />
    }
  }
}

/** Blinks come at a pace, or so many fill the time. */
function BlinkPace({ node, change }: FormProps) {
  // The node's blinkStyle says which of the two paces counts. Both counters can be changed
  // whichever is chosen, and changing one doesn't choose it. A number of blinks is cut to a whole
  // one, 3.7 to 3, while the interval is passed on as it comes.
  const texts = words().Map_Plotting
  const { icon_radio_selected, icon_radio_unselected } = getPublicAssets().common
  // The place in this list is the value of blinkStyle: 0 for the interval, 1 for the number.
  // Changing the order would change the meaning of stored nodes.
  const paces = [
    ['blinkinterval', texts.ANIMATION_BLINK_INTERVAL],
    ['blinkNumber', texts.ANIMATION_BLINK_NUMBER],
  ] as const
  return (
    <View role="radiogroup" aria-label={texts.ANIMATION_BLINK}>
      {paces.map(([key, title], blinkStyle) => (
        <ListRow key={key}>
          <Pressable
            role="radio"
            aria-checked={node.blinkStyle === blinkStyle}
            aria-label={title}
            onPress={() => change({ blinkStyle })}
            style={styles.choice}
          >
            <Image
              source={node.blinkStyle === blinkStyle ? icon_radio_selected : icon_radio_unselected}
              style={styles.mark}
            />
            <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>{title}</Text>
          </Pressable>
          <NumberCounter
            type="input"
            aria-label={title}
            value={node[key] as number}
            minValue={0}
            getValue={(value) => change({ [key]: key === 'blinkNumber' ? Math.floor(Number(value)) : value })}
          />
        </ListRow>
      ))}
    </View>
  )
}

/**
 * Built once when the module loads. The font size of the titles is left out and read in BlinkPace
 * at each render.
 */
const styles = StyleSheet.create({
  name: { flexShrink: 0, width: 216 },
  swatch: { width: 44, height: 28, borderRadius: 6, borderWidth: 1, borderColor: look.line },
  choice: { flex: 1, minHeight: 48, gap: 10, flexDirection: 'row', alignItems: 'center' },
  mark: { width: 26, height: 26 },
  title: { flex: 1, color: look.ink, textAlign: 'left' },
})
