/*
 * Lists the layers of the open map that can be cut, lets the user decide what becomes of each, and
 * runs the cut. A single `Lists` value holds the target aliases, the listed layers and those taken
 * out. Rows and panels replace it with a new value instead of changing it, so an edit can be
 * undone by putting the earlier value back. Outside the edit mode the foot takes an optional map
 * name and passes the listed layers to `cutMap`; after a success the layers are read again and the
 * page closes.
 */
import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { DatasetType, EngineType, OMap } from '@/bridge/EngineBridge'
import {
  Button,
  CheckBox,
  Container,
  EmptyView,
  MTBtn,
  type PopViewHandle,
  type ScreenPoint,
  TextBtn,
} from '@/components'
import { fieldLook, look } from '@/components/look'
import { useDevice } from '@/components/useDevice'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { oneAtATime } from '@/platform/oneAtATime'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { folders } from '@/screens/map/toolbar/tools/start/account'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { getLayers, store } from '@/store'
import { size } from '@/styles'
import { isLegalName } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { renamed, showOutcome } from '@/utils/whyFailed'
import { ChoicePanel } from '../../registration/ChoicePanel'
import { dataLayers } from '../dataLayers'
import { CutListItem, cutOptions, optionWidth } from './CutListItem'
import { type CutLayer, isTagging, toCut, withSetting } from './cutLayers'
import { cutMap } from './cutMap'
import { MapCutAddLayer } from './MapCutAddLayer'
import { MapCutSetting } from './MapCutSetting'

interface MapCutProps {
  /** The corners of the area, in layout units of the window. */
  points: ScreenPoint[]
}

interface Lists {
  /** Of the datasources that take what is cut. */
  aliases: string[]
  /**
   * Selected or not. `cutMap` cuts the selected ones, but for a new map it also searches the names
   * of the others for the user's marks.
   */
  layers: readonly CutLayer[]
  /** Taken out of the list: the cut leaves them alone. */
  out: readonly CutLayer[]
}

/**
 * Reads the layers and the datasources anew and starts with nothing taken out. A layer keeps its
 * own datasource as target, unless that one is for marks.
 */
async function readLists(): Promise<Lists> {
  const all = await dataLayers(await store.dispatch(getLayers()))
  // Targets on offer have the engine type that `cutMap` uses for those it makes, and none is
  // reserved for marks: an alias such as `Label_West#` is dropped by `isTagging`.
  const aliases = (await OMap.getDatasources())
    .filter(({ alias, engineType }) => engineType === EngineType.PQB && !isTagging(alias))
    .map(({ alias }) => alias)
  // Hidden layers and networks get into neither list, so the panel that adds layers can't bring
  // them in either.
  const shown = all.filter(({ isVisible, type }) => isVisible && type !== DatasetType.Network)
  return { aliases, layers: shown.map((layer) => toCut(layer, aliases[0])), out: [] }
}

/** Cuts the open map along a rectangle: layer by layer into datasources, or as a new map. */
export function MapCut({ points }: MapCutProps) {
  const { width } = useDevice()
  // Until the first read is done, empty lists stand in and the page shows `EmptyView`. `change`
  // does nothing during that time, since there is no last value to start from.
  const [lists = { aliases: [], layers: [], out: [] }, , setLists] = useRead(readLists, [])
  const { aliases, layers, out } = lists
  /** The lists as they were before they were edited. */
  const [before, setBefore] = useState<Lists>()
  /** The name of the new map; without it the results go into datasources. */
  const [wanted, setWanted] = useState<string>()
  // Name of the layer whose target is being chosen. It has to be set before an alias is picked,
  // because `onChoose` finds the layer by it.
  const [asking, setAsking] = useState('')
  // Kept as state so that every render shares the same guard; one made anew at each render would
  // know nothing of a cut that is still running.
  const [once] = useState(oneAtATime)
  const [setting, adding, targets] = [
    useRef<PopViewHandle>(null),
    useRef<PopViewHandle>(null),
    useRef<PopViewHandle>(null),
  ]
  const { Analyst_Labels, Application, Map_Label, Map_Main_Menu: texts, Prompt } = words()
  const isEdit = before !== undefined
  const isAll = layers.every(({ isSelected }) => isSelected)
  // Also set for an empty list, as `some` finds nothing there, whereas `isAll` is true for it.
  const whyNot = layers.some(({ isSelected }) => isSelected) ? undefined : Prompt.SELECT_AT_LEAST_ONE

  // Starts from the latest lists and not from those of this render, so changes that follow each
  // other quickly don't undo one another.
  const change = (how: (layer: CutLayer) => CutLayer) =>
    setLists((last) => last && { ...last, layers: last.layers.map(how) })
  // Layers are told apart by `name`, which is also their key in the list. The caption may change
  // at any time and can't serve for this.
  const changeOne = (next: CutLayer) => change((layer) => (layer.name === next.name ? next : layer))
  // Moves the selected layers from one list to the other. With A, B and C listed and B selected, A
  // and C stay and B joins `out`. Nothing is selected afterwards, so `whyNot` blocks a second
  // press.
  const takeOut = () =>
    setLists({
      aliases,
      layers: layers.filter(({ isSelected }) => !isSelected),
      out: [...out, ...layers.filter(({ isSelected }) => isSelected)],
    })
  // The layers come back at the end of the list, not at their old place. `toCut` prepares them
  // afresh: they are selected, and the target and options chosen earlier are gone.
  const bringBack = (names: readonly string[]) =>
    setLists({
      aliases,
      layers: [
        ...layers,
        ...out.filter(({ name }) => names.includes(name)).map((layer) => toCut(layer, aliases[0])),
      ],
      out: out.filter(({ name }) => !names.includes(name)),
    })
  // Puts back the lists noted when the edit began, including layers that were taken out or added
  // since. Confirming just drops the note, as the changes are already in `lists`.
  function cancelEdit() {
    if (before) setLists(before)
    setBefore(undefined)
  }

  // Stays undefined when no new map is wanted, and then no name is checked. A ticked box with
  // nothing typed gives an empty name, which has to pass `isLegalName` like any other.
  const name = wanted && withoutBlanks(wanted)
  const { result: isNamed, error = '' } =
    name === undefined ? { result: true } : isLegalName(name, GLOBAL.language)
  async function cut() {
    // A name that isn't allowed ends here with its reason, before anything is cut.
    if (!isNamed) return Toast.show(error)
    // The name that is free may differ from the one typed, so both are kept: the cut uses
    // `saveAs`, and `renamed` gets the two at the end.
    const saveAs = name ? await FileTools.getAvailableMapName(folders.maps, name) : ''
    // After a failure or a stop the page stays open with all settings, ready for another try.
    // `cutMap` has already told the user about an error.
    if (!(await cutMap({ points, layers, saveAs }))) return
    await store.dispatch(getLayers())
    GLOBAL.MapSurfaceView?.show(false)
    await GLOBAL.toolBox?.setVisible(false)
    NavigationService.goBack('MapCut')
    showOutcome(Prompt.CLIPPED_SUCCESS, renamed(name ?? '', saveAs))
  }

  /** "Découpage" has to fit above a check box. */
  const fontSize = Math.min(size.fontSize.fontSizeXs, width / 33)
  // The key is needed because some headings are drawn from an array. The font is at most a 33rd of
  // the width: 330 units allow 10, unless the usual size is smaller.
  const heading = (title: string, style?: object) => (
    <Text key={title} style={[styles.heading, { fontSize }, style]}>
      {title}
    </Text>
  )
  const { icon_delete, icon_setting, rightbar_tool_select_layerlist } = getThemeAssets().attribute
  // The button on the right of the header starts an edit by noting the current lists and ends it
  // by dropping them. The cut can't be started during an edit, as its button is in the other foot.
  // The panels stay mounted in both modes and so keep what was ticked in them.
  return (
    <Container
      headerProps={{
        title: texts.MAP_CLIP,
        headerRight: (
          <TextBtn
            btnText={isEdit ? Prompt.CONFIRM : texts.EDIT}
            btnClick={() => setBefore(isEdit ? undefined : lists)}
          />
        ),
        ...(isEdit && { headerLeft: <TextBtn btnText={Prompt.CANCEL} btnClick={cancelEdit} /> }),
      }}
    >
      <View style={styles.head}>
        {isEdit && (
          <CheckBox
            checked={isAll}
            aria-label={Map_Label.LAYER}
            onChange={(isSelected) => change((layer) => ({ ...layer, isSelected }))}
          />
        )}
        {heading(Map_Label.LAYER, styles.layer)}
        {isEdit
          ? heading(texts.TOOLS_TARGET_DATASOURCE, styles.target)
          : cutOptions.map(([, title]) => heading(texts[title], styles.option))}
      </View>
      <ScrollView style={styles.list} keyboardShouldPersistTaps="handled">
        {layers.map((layer) => (
          <CutListItem
            key={layer.name}
            layer={layer}
            isEdit={isEdit}
            onChange={changeOne}
            onTarget={() => {
              // One panel serves all rows, so it has to know the layer before it opens.
              setAsking(layer.name)
              targets.current?.setVisible(true)
            }}
          />
        ))}
        {layers.length === 0 && <EmptyView />}
      </ScrollView>
      {isEdit ? (
        <View style={styles.foot}>
          <MTBtn
            title={Analyst_Labels.ADD}
            image={rightbar_tool_select_layerlist}
            whyNot={out.length > 0 ? undefined : Application.ALL_LAYERS_LISTED}
            onPress={() => adding.current?.setVisible(true)}
          />
          <MTBtn title={Analyst_Labels.DELETE} image={icon_delete} whyNot={whyNot} onPress={takeOut} />
          <MTBtn
            title={texts.TOOLS_UNIFIED_SETTING}
            image={icon_setting}
            whyNot={whyNot}
            onPress={() => setting.current?.setVisible(true)}
          />
        </View>
      ) : (
        <View style={styles.foot}>
          <CheckBox
            checked={wanted !== undefined}
            aria-label={texts.START_SAVE_AS_MAP.trim()}
            onChange={(isNew) => setWanted(isNew ? '' : undefined)}
          >
            {wanted === undefined && (
              <Text style={[styles.layer, { color: look.ink, fontSize: size.fontSize.fontSizeLg }]}>
                {texts.START_SAVE_AS_MAP}
              </Text>
            )}
          </CheckBox>
          {wanted !== undefined && (
            <TextInput
              autoFocus
              value={wanted}
              placeholder={Prompt.CLIP_ENTER_MAP_NAME}
              aria-label={Prompt.CLIP_ENTER_MAP_NAME}
              onChangeText={setWanted}
              style={styles.name}
            />
          )}
          <Button title={texts.CLIP} isReady={isNamed} onPress={() => void once(cut)} />
        </View>
      )}
      <MapCutSetting
        panel={setting}
        aliases={aliases}
        configAction={(common) => change((layer) => (layer.isSelected ? withSetting(layer, common) : layer))}
      />
      <MapCutAddLayer panel={adding} layers={out} configAction={bringBack} />
      <ChoicePanel
        panel={targets}
        title={texts.TOOLS_TARGET_DATASOURCE}
        items={aliases.map((title) => ({ title }))}
        titleOf={({ title }) => datasourceTitle(title)}
        icon={getPublicAssets().navigation.icon_datasource}
        onChoose={({ title: target }) =>
          change((layer) => (layer.name === asking ? { ...layer, target } : layer))
        }
      />
    </Container>
  )
}

/**
 * The side padding and the widths of `option` and `target` are the same as in the rows of
 * CutListItem. Change them together, or the headings no longer stand above their columns.
 */
const styles = StyleSheet.create({
  head: {
    minHeight: 44,
    paddingHorizontal: 12,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: look.held,
  },
  heading: { color: look.ink, textAlign: 'center' },
  layer: { flex: 1, textAlign: 'left' },
  option: { width: optionWidth },
  target: { width: '38%' },
  list: { flex: 1 },
  foot: {
    minHeight: 64,
    paddingVertical: 6,
    paddingHorizontal: 12,
    gap: 8,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderTopWidth: 1,
    borderTopColor: look.line,
  },
  name: {
    ...fieldLook,
    flex: 1,
    minWidth: 0,
    height: 44,
    paddingHorizontal: 10,
    fontSize: letters(16),
    textAlign: 'left',
  },
})
