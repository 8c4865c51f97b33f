/*
 * Turns a model of the town's middle in the camera's picture and shows or hides it and its parts.
 * ArPage runs the session and reports it to `hear`, which asks the engine what the model shows.
 * After that the engine is only told to toggle, and the state here is flipped alongside, so that
 * titles and check boxes keep step with it. The bar's buttons are built from that state and drawn
 * anew when it changes.
 */
import { useEffect, useRef, useState } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { type ArState, OProjectModelView, OVProjectModelView } from '@/bridge/EngineBridge'
import { BottomBar, CheckBox } from '@/components'
import type { BottomBarHandle } from '@/components/BottomBar'
import { look } from '@/components/look'
import { sheet } from '@/components/Pop/sheet'
import { useBackKey } from '@/components/useBackKey'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { ArPage } from './ArPage'

type PartName = 'architecture' | 'path' | 'marker'

/**
 * Ties a key of `shown` to the key of its title and to the engine's method that toggles it. `as
 * const` keeps the literal types, so that `texts[title]` and `OProjectModelView[toggle]` are
 * checked by the compiler.
 */
const parts = [
  ['architecture', 'MAP_AR_AI_ASSISTANT_OPREATE_MODEL_ARCHITECTURE', 'showInnerScenicSpot'],
  ['path', 'MAP_AR_AI_ASSISTANT_OPREATE_MODEL_PATH', 'showTourLine'],
  ['marker', 'MAP_AR_AI_ASSISTANT_OPREATE_MODEL_MARKER', 'showMarker'],
] as const

/** A model of the town's middle with what is planned there. It is turned, and its parts are shown one by one. */
export function ARProjectModeView() {
  // Undefined until the engine has answered; the boxes are drawn unticked meanwhile.
  const [shown, setShown] = useState<Record<PartName, boolean>>()
  const [hasTable, setTable] = useState(true)
  const [isListOpen, setListOpen] = useState(false)
  // Null until a session is there, because ArPage mounts its children only then; hence the `?.` in
  // the effect below.
  const bar = useRef<BottomBarHandle>(null)
  useBackKey(isListOpen, () => setListOpen(false))
  const texts = words().Map_Main_Menu
  const icons = getThemeAssets().ar

  /** Each session begins with the whole model. */
  const hear = ({ kind }: ArState) => {
    // ArPage also reports states without a session, such as a fault. The engine is asked only once
    // there is one.
    if (!kind) return
    setTable(true)
    OProjectModelView.getShowState().then(setShown, (error: unknown) =>
      console.warn(`The model doesn't say what it shows: ${error}`),
    )
  }

  // For buttons that leave the list of parts closed. `work` is called without its object, so the
  // engine's rotations, handed over bare, must not need `this`.
  const thenClose = (work: () => unknown) => () => {
    work()
    setListOpen(false)
  }
  const switchTable = () => {
    // The same call hides and shows; which of the two it was is known only from `hasTable`.
    void OProjectModelView.showTourModel()
    setTable(!hasTable)
  }
  const switchPart = (name: PartName, toggle: (typeof parts)[number][2]) => {
    void OProjectModelView[toggle]()
    // With all three shown, 'path' gives { architecture: true, path: false, marker: true }. Before
    // the engine's answer there is nothing to flip, and it stays undefined.
    setShown((last) => last && { ...last, [name]: !last[name] })
  }
  const buttons = [
    {
      key: 'left',
      title: texts.MAP_AR_AI_ASSISTANT_LEFT_ROTATE,
      image: icons.turn_left_white,
      action: thenClose(OProjectModelView.contraRotate),
    },
    {
      key: 'right',
      title: texts.MAP_AR_AI_ASSISTANT_RIGHT_ROTATE,
      image: icons.turn_right_white,
      action: thenClose(OProjectModelView.clockwiseRotation),
    },
    {
      key: 'table',
      title: hasTable ? texts.MAP_AR_AI_ASSISTANT_SAND_TABLE_HIDE : texts.MAP_AR_AI_ASSISTANT_SAND_TABLE,
      image: icons.sand_table_white,
      action: thenClose(switchTable),
    },
    {
      key: 'parts',
      title: texts.MAP_AR_AI_ASSISTANT_SAND_TABLE_MODEL,
      image: hasTable ? icons.model_parts_white : icons.model_parts_grey,
      // Not wrapped in `thenClose`, which would close the list right after opening it. Does
      // nothing while the model is hidden.
      action: () => hasTable && setListOpen(!isListOpen),
    },
  ]
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bar draws its buttons anew when they have changed
  useEffect(() => bar.current?.goto('main'), [hasTable, isListOpen])
  return (
    <ArPage
      title={texts.MAP_AR_AI_ASSISTANT_CAST_MODEL_OPERATE}
      view={OVProjectModelView}
      onAr={hear}
      back={() => NavigationService.goBack('ARProjectModeView')}
    >
      {isListOpen && (
        <View style={styles.over}>
          <Pressable
            role="button"
            aria-label={words().Application.CLOSE}
            style={styles.shade}
            onPress={() => setListOpen(false)}
          />
          <View style={[sheet, styles.panel]}>
            <Text role="heading" style={styles.heading}>
              {texts.MAP_AR_AI_ASSISTANT_OPREATE_MODEL}
            </Text>
            {parts.map(([name, title, toggle]) => (
              <View key={name} style={styles.row}>
                <CheckBox
                  checked={shown?.[name] ?? false}
                  aria-label={texts[title]}
                  onChange={() => switchPart(name, toggle)}
                >
                  <Text style={styles.title}>{texts[title]}</Text>
                </CheckBox>
              </View>
            ))}
          </View>
        </View>
      )}
      <BottomBar ref={bar} getData={(key) => ({ data: key === 'main' ? buttons : [] })} />
    </ArPage>
  )
}

/**
 * The panel takes 40% of the height but at least 300: in a page 600 high, 240 gives way to 300,
 * and above 750 the 40% count.
 */
const styles = StyleSheet.create({
  over: { position: 'absolute', inset: 0, justifyContent: 'flex-end' },
  shade: { position: 'absolute', inset: 0, backgroundColor: '#00000066' },
  panel: { height: '40%', minHeight: 300, paddingBottom: 80 },
  heading: { padding: 14, fontSize: letters(18), fontWeight: '600', color: look.ink, textAlign: 'center' },
  title: { fontSize: letters(16), color: look.ink },
  row: {
    minHeight: 52,
    paddingHorizontal: 20,
    gap: 8,
    flexDirection: 'row',
    alignItems: 'center',
    borderTopWidth: 1,
    borderColor: look.line,
  },
})
