/*
 * Asks for the settings of a buffer analysis and starts it, for one distance or for a list of
 * distances. The source dataset and the result come from useDatasets, while the other settings sit
 * in one options object that the rows change through set. Values that depend on the kind of
 * dataset, such as hasSides and isFlat, are worked out anew at each render and not stored. On
 * analyse, the form's orders and the options are put together into one engine call, which
 * runAnalysis starts.
 */
import { useState } from 'react'
import { BufferEndType, OAnalyst } from '@/bridge/EngineBridge'
import { CheckStatus } from '@/constants'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { FormSection } from '../projection/FormFrame'
import { AnalysisForm, ResultSection, SourceSection } from './AnalysisForm'
import type { Radiuses } from './AnalystRadiusSetting'
import { AnalystItem } from './components/AnalystItem'
import { hasShapes, isLines } from './datasets'
import { resultStyle } from './resultStyle'
import { runAnalysis } from './runAnalysis'
import { useDatasets } from './useDatasets'

interface BufferAnalystViewProps {
  /** "multiple": several distances around each object. */
  type: 'single' | 'multiple'
  cb?: () => void
}

type Side = 'BUFFER_LEFT_AND_RIGHT' | 'BUFFER_LEFT' | 'BUFFER_RIGHT'

/**
 * Reset puts this same object back, so it must not be changed in place; set copies it before it
 * applies changes. The -1 for stepSize and segments is also what setRadiuses fills in when the
 * radius page hands back neither.
 */
const initial = {
  isFlat: false,
  side: 'BUFFER_LEFT_AND_RIGHT' as Side,
  bufferRadius: 10,
  radiuses: { bufferRadiuses: [10, 20, 30], stepSize: -1, segments: -1 } as Radiuses,
  isUnionBuffer: false,
  isRetainAttribute: true,
  isShowOnMap: true,
  semicircleArcNum: 100,
  isRing: false,
}

/**
 * The keys run from "4" (place 0) to "200" (place 196). They are strings, so the current count is
 * turned into a string to be found among them, and the picked key is turned back into a number.
 */
const segmentItems = Array.from({ length: 197 }, (_, place) => ({ key: String(place + 4) }))

/** Draws zones around the objects of a dataset. */
export function BufferAnalystView({ type, cb }: BufferAnalystViewProps) {
  const isMultiple = type === 'multiple'
  const { Analyst_Labels: texts, Analyst_Modules, Analyst_Params, Prompt } = words()
  const form = useDatasets([{ title: texts.SOURCE_DATA, isWanted: hasShapes }], 'Buffer')
  const [options, setOptions] = useState(initial)
  // Merges into the latest state and not into the options of this render, so two changes made in a
  // row both survive.
  const set = (changes: Partial<typeof initial>) => setOptions((last) => ({ ...last, ...changes }))
  const { bufferRadius, side, semicircleArcNum, isUnionBuffer, isRetainAttribute, isShowOnMap } = options
  const { bufferRadiuses } = options.radiuses
  // With no source chosen yet, the empty default leaves dataSet undefined. The sections below the
  // source are then not drawn.
  const [{ dataSet } = {}] = form.chosen.sources
  /** Only lines have sides and ends. */
  const hasSides = !isMultiple && dataSet !== undefined && isLines(dataSet)
  // The stored wish for flat ends counts only while a line dataset is buffered with a single
  // distance. Switching from lines to polygons draws round ends without touching options.isFlat,
  // so flat ends are back when lines are chosen again.
  const isFlat = options.isFlat && hasSides

  // Picking a side also turns flat ends on, because analyse looks at the side only when isFlat
  // holds. If the wheel hands back no item, nothing changes.
  function chooseSide() {
    const sides: Side[] = ['BUFFER_LEFT_AND_RIGHT', 'BUFFER_LEFT', 'BUFFER_RIGHT']
    const items = sides.map((value) => ({ key: Analyst_Params[value], value }))
    form.wheel.current?.ask(
      items,
      Analyst_Params[side],
      (item) => item && set({ side: item.value, isFlat: true }),
    )
  }
  const typeRadius = () =>
    NavigationService.navigate('InputPage', {
      ...{ value: String(bufferRadius), headerTitle: texts.BUFFER_RADIUS, type: 'number' },
      placeholder: Prompt.PLEASE_ENTER + texts.BUFFER_RADIUS,
      cb(typed) {
        NavigationService.goBack('InputPage')
        set({ bufferRadius: Number(typed) })
      },
    })
  const setRadiuses = () =>
    NavigationService.navigate('AnalystRadiusSetting', {
      ...options.radiuses,
      // The page gets the whole radiuses object when it opens, but answers with the list under the
      // name radiuses, which is stored here as bufferRadiuses. The defaults keep all three fields
      // filled, so the next opening can spread them again.
      cb({ radiuses, stepSize = -1, segments = -1 }) {
        NavigationService.goBack('AnalystRadiusSetting')
        set({ radiuses: { bufferRadiuses: radiuses, stepSize, segments } })
      },
    })
  const chooseSegments = () =>
    form.wheel.current?.ask(
      segmentItems,
      String(semicircleArcNum),
      (item) => item && set({ semicircleArcNum: Number(item.key) }),
    )

  // Reads the effective isFlat and not options.isFlat, so a flat end chosen earlier for lines
  // can't reach a dataset without sides. The assertion on source relies on a dataset having been
  // chosen.
  function analyse() {
    const { inputs, result } = form.orders()
    const [source] = inputs
    const option = { showResult: isShowOnMap, geoStyle: resultStyle([147, 16, 133]) }
    // A distance is left out only for flat ends with the opposite side chosen. With radius 10,
    // flat ends and BUFFER_LEFT, the object holds leftDistance 10 and no rightDistance; with round
    // ends it holds both, whatever side is still stored.
    const parameter = {
      ...(!(isFlat && side === 'BUFFER_RIGHT') && { leftDistance: bufferRadius }),
      ...(!(isFlat && side === 'BUFFER_LEFT') && { rightDistance: bufferRadius }),
      endType: isFlat ? BufferEndType.FLAT : BufferEndType.ROUND,
      semicircleSegments: semicircleArcNum,
    }
    // Both engine calls take these two in this order, union first and attributes second. As they
    // are plain booleans, swapping them would go unnoticed by the type checker.
    const flags = [isUnionBuffer, isRetainAttribute] as const
    void runAnalysis({
      ...{ page: 'BufferAnalystView', isShown: isShowOnMap, done: cb },
      // The multiple analysis passes its distances, unit and segment count one by one and makes no
      // use of parameter. The single one gets its distance, ends and segments through parameter.
      start: (work) =>
        isMultiple
          ? OAnalyst.createMultiBuffer(
              ...([source!, result, bufferRadiuses, 'Meter', semicircleArcNum] as const),
              ...([...flags, options.isRing, option, work] as const),
            )
          : OAnalyst.createBuffer(source!, result, parameter, ...flags, option, work),
    })
  }

  const { CHECKED, UN_CHECK, CHECKED_DISABLE, UN_CHECK_DISABLE } = CheckStatus
  // The key is limited to the boolean options, which is what makes the computed key in set fit for
  // a plain true or false.
  const toggle = (title: string, key: 'isUnionBuffer' | 'isRetainAttribute' | 'isShowOnMap' | 'isRing') => (
    <AnalystItem title={title} value={options[key]} onChange={(value: boolean) => set({ [key]: value })} />
  )
  return (
    <AnalysisForm
      title={isMultiple ? Analyst_Modules.BUFFER_ANALYST_MULTIPLE : Analyst_Modules.BUFFER_ANALYST_SINGLE}
      wheel={form.wheel}
      missing={form.missing()}
      onReset={() => {
        // The options are back at once, while the datasets are reset by a promise that nobody
        // waits for here.
        setOptions(initial)
        void form.reset()
      }}
      onAnalyse={analyse}
    >
      <SourceSection form={form} />
      {dataSet && (
        <>
          <FormSection title={texts.BUFFER_TYPE}>
            <AnalystItem
              title={texts.BUFFER_ROUND}
              radioStatus={hasSides ? (isFlat ? UN_CHECK : CHECKED) : CHECKED_DISABLE}
              onRadioPress={() => set({ isFlat: false })}
            />
            <AnalystItem
              title={texts.BUFFER_FLAT}
              value={Analyst_Params[side]}
              radioStatus={hasSides ? (isFlat ? CHECKED : UN_CHECK) : UN_CHECK_DISABLE}
              onRadioPress={() => set({ isFlat: true })}
              onPress={hasSides ? chooseSide : undefined}
            />
          </FormSection>
          <FormSection title={texts.BUFFER_RADIUS}>
            <AnalystItem
              title={texts.BUFFER_RADIUS}
              value={`${isMultiple ? `${bufferRadiuses[0]} – ${bufferRadiuses.at(-1)}` : bufferRadius} ${Analyst_Params.METER}`}
              onPress={isMultiple ? setRadiuses : typeRadius}
            />
          </FormSection>
          <FormSection title={texts.RESULT_SETTINGS}>
            {toggle(texts.BUFFER_UNION, 'isUnionBuffer')}
            {toggle(texts.KEEP_ATTRIBUTES, 'isRetainAttribute')}
            {toggle(texts.DISPLAY_IN_MAP, 'isShowOnMap')}
            <AnalystItem
              title={texts.SEMICIRCLE_SEGMENTS}
              value={semicircleArcNum}
              onPress={chooseSegments}
            />
            {isMultiple && toggle(texts.RING_BUFFER, 'isRing')}
          </FormSection>
          <ResultSection form={form} />
        </>
      )}
    </AnalysisForm>
  )
}
