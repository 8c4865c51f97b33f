/*
 * Turns touches on roads and buttons of the toolbar into edits by the engine. switchType opens the
 * bar for one way to clean up; geometrySelected then does the work at once, asks for a factor,
 * opens the road for editing, or notes it and waits for a second road or a place. editConfirm
 * sends what was noted, and finish resets the tool for the next road. The notes are kept in
 * ToolbarDispatcher, while GLOBAL.TouchType decides what a tap means, so the two have to change
 * together.
 */
import { Action, DatasetType, GeometryType, OMap, type SelectedObject } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { succeeds } from '@/utils/whyFailed'
import { presentWork } from '../../../strip/presentWork'
import { takeStep } from '../../../takeStep'
import type { ToolCode, ToolHooks } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { uncoverEdited } from '../../uncoverEdited'
import { light } from '../edit/editItems'
import { isSettled } from '../edit/isSettled'
import { saveEdit } from '../edit/saveEdit'
import { endRoads } from '../roads/roadAction'
import { roadTarget, targetTitle } from '../roads/roadTarget'
import { showRoads } from '../roads/showRoads'
import { askForRoad } from './askForRoad'
import { type CleaningCode, operationOf, titleOf } from './operations'

const {
  MAP_TOPO_EDIT,
  MAP_TOPO_SWITCH_TYPE,
  MAP_TOPO_SMOOTH,
  MAP_TOPO_SPLIT_LINE,
  MAP_TOPO_SPLIT,
  MAP_TOPO_EXTEND_LINE,
  MAP_TOPO_RESAMPLE_LINE,
  MAP_TOPO_CHANGE_DIRECTION,
  MAP_TOPO_OBJECT_EDIT,
  MAP_TOPO_OBJECT_EDIT_SELECTED,
} = ConstToolType

type Point = { x: number; y: number }

interface Notes {
  /** The first road, or the only one. */
  event?: SelectedObject
  secondEvent?: SelectedObject
  /** Longitude and latitude of the touched place on another road: the map may be moved before the work is done. */
  place?: Point
}

const notes = (): Notes => ToolbarDispatcher.getData<Notes>()
/**
 * Adds to the notes: choosing the second road passes only secondEvent and relies on the first one
 * staying.
 */
const note = (more: Notes) => ToolbarDispatcher.addData(more)
/**
 * The fields are set to undefined by name, because leaving them out would keep their old values.
 */
const forget = () => note({ event: undefined, secondEvent: undefined, place: undefined })
const shown = (): ToolCode => ToolbarDispatcher.getParams().type ?? ''
const say = (key: keyof ReturnType<typeof words>['Prompt']) => Toast.show(words().Prompt[key])

/** What the buttons and the map ask of the tool that cleans roads up. */
export const cleaningAction = {
  /** Shows the ways to clean up. */
  async changeEditType(): Promise<void> {
    // Nothing happens when the list of ways already shows, or while an edit isn't settled. In the
    // second case isSettled is given showOperations to go on with.
    if (shown() === MAP_TOPO_SWITCH_TYPE || !(await isSettled(saveEdit, showOperations))) return
    await showOperations()
  },
  async switchType(code: CleaningCode): Promise<void> {
    const { prompt, next, touch } = operationOf(code) ?? {}
    // True for MAP_TOPO_SPLIT alone: it has a touch but no next, so its first tap already means a
    // place. Extending and trimming also have a touch, but need a road first and therefore start
    // with SELECT.
    const startsWithPlace = touch !== undefined && next === undefined
    await OMap.setAction(startsWithPlace ? Action.PAN : Action.SELECT)
    await open(code, startsWithPlace ? touch : TouchType.NULL)
    if (code === MAP_TOPO_OBJECT_EDIT) return askForRoad(code)
    presentWork.say({ bar: code, kind: DatasetType.LINE, subject: titleOf(code), layer: targetTitle() })
    if (prompt) say(prompt)
  },

  async undo(): Promise<void> {
    await takeStep('undo')
  },
  async redo(): Promise<void> {
    await takeStep('redo')
  },
  async useFingers(key: string, action: number): Promise<void> {
    await OMap.setAction(action)
    light(key)
  },
  async submit(): Promise<void> {
    // If the edit isn't saved, the selection and the bar stay as they are.
    if (!(await saveEdit())) return
    await OMap.clearSelection()
    await OMap.setAction(Action.SELECT)
    await open(MAP_TOPO_EDIT)
  },

  /** Does what needs two roads, once both are chosen. */
  async editConfirm(): Promise<void> {
    // The same button confirms splitting by a line, extending and trimming, so the code of the bar
    // decides which parts are needed. The first one missing is asked for and nothing is sent.
    const type = shown()
    const { event, secondEvent, place } = notes()
    const dataset = roadTarget()
    if (!dataset) return
    if (!event) return say('SELECT_BASE_LINE')
    if (type === MAP_TOPO_SPLIT_LINE) {
      if (!secondEvent) return say('SELECT_SECOND_LINE')
      await finish(() => OMap.lineSplitByLine({ id1: event.id, id2: secondEvent.id, ...dataset }))
      return
    }
    if (!place) return say('SELECT_A_POINT_INLINE')
    // The engine takes pixels here, so the noted place is converted only now, for the map as it
    // lies at this moment.
    const point = await OMap.mapToPixel(place)
    const work = type === MAP_TOPO_EXTEND_LINE ? OMap.extendLine : OMap.trimLine
    await finish(() => work({ point, id: event.id, ...dataset }))
  },
  // Takes back a half-made choice, and also serves finish as the reset after the work. The bar
  // stays open, and with SELECT a road can be chosen again.
  async editCancel(): Promise<void> {
    forget()
    GLOBAL.TouchType = TouchType.NULL
    await OMap.clearTrackingLayer()
    await OMap.setAction(Action.SELECT)
  },

  // Other geometries are passed over, and so is everything while there is no target dataset.
  // Smoothing, resampling and changing direction need one road and go on at once; the rest of the
  // method handles ways that need a second part.
  async geometrySelected(event: SelectedObject): Promise<void> {
    const dataset = roadTarget()
    if (event.geometryType !== GeometryType.GEOLINE || !dataset) return
    const type = shown()
    const { id } = event
    if (type === MAP_TOPO_EDIT || type === MAP_TOPO_OBJECT_EDIT) return editObject(event)
    if (type === MAP_TOPO_SMOOTH) return askForFactor(id)
    if (type === MAP_TOPO_RESAMPLE_LINE) return finish(() => OMap.resampleLine({ id, ...dataset }))
    if (type === MAP_TOPO_CHANGE_DIRECTION) return finish(() => OMap.changeLineDirection({ id, ...dataset }))

    const { next, touch } = operationOf(type) ?? {}
    if (!next) return
    // Only splitting by a line takes a second road. For extending and trimming, another selected
    // road replaces the first.
    const isSecond = type === MAP_TOPO_SPLIT_LINE && notes().event !== undefined
    // A road can't be split by itself, so the request for the second one is repeated.
    if (isSecond && notes().event?.id === id) return say(next)
    note(isSecond ? { secondEvent: event } : { event })
    // The roads are marked by their part in the work, not as selected.
    await OMap.clearSelection()
    // PAN once no more roads have to be selected: after the second one, or when a place is asked
    // for next. After the first road of a split by a line it stays SELECT.
    await OMap.setAction(isSecond || touch ? Action.PAN : Action.SELECT)
    if (!isSecond) say(next)
    GLOBAL.TouchType = touch ?? TouchType.NULL
    await OMap.drawSelectedLineOnTrackingLayer({ id, ...dataset, secondLine: isSecond })
  },

  /** A tap on a road where a place is asked for. */
  async mapTouched(point: Point): Promise<void> {
    const dataset = roadTarget()
    const { event } = notes()
    if (!dataset) return
    // Uses tell, not finish: finish would reset the touch type and the action, and the next tap
    // would no longer split.
    if (shown() === MAP_TOPO_SPLIT) return tell(OMap.pointSplitLine({ point, ...dataset }))
    if (!event) return
    // Cleared and drawn anew, so that the mark of an earlier place goes while the first road keeps
    // its own.
    await OMap.clearTrackingLayer()
    await OMap.drawSelectedLineOnTrackingLayer({ id: event.id, ...dataset })
    const isRoad = await OMap.drawSelectedLineOnTrackingLayer({ point, ...dataset, secondLine: true })
    // A tap beside the roads clears the earlier place as well, so editConfirm asks again instead
    // of using one that is no longer marked.
    note({ place: isRoad ? await OMap.pixelPointToMap(point) : undefined })
  },

  // Goes back one level at a time: from a way to clean up to the list of ways, and from there to
  // the collected roads. 'asks' means that an unsettled edit holds the bar open.
  async close(type: ToolCode): Promise<'asks' | undefined> {
    if (!(await isSettled(saveEdit))) return 'asks'
    if (type !== MAP_TOPO_EDIT && type !== MAP_TOPO_SWITCH_TYPE) {
      await showOperations()
      return
    }
    await leave()
    await showRoads(ConstToolType.MAP_INCREMENT_GPS_TRACK)
  },
  async commit(): Promise<void> {
    if (!(await isSettled(saveEdit, cleaningAction.commit))) return
    const { TOPO_EDIT_END, YES, NO } = words().Prompt
    GLOBAL.AlertDialog?.setDialogVisible(true, {
      value: TOPO_EDIT_END,
      confirmBtnTitle: YES,
      cancelBtnTitle: NO,
      // The tool is left only after the user says yes; until then the map and the bar remain
      // untouched.
      confirmAction: async () => {
        await leave()
        await endRoads()
      },
    })
  },
} satisfies ToolHooks & Record<string, unknown>

/**
 * Removes what the tool put on the map and gives the finger back to moving it.
 */
async function leave(): Promise<void> {
  await OMap.clearSelection()
  await OMap.clearTrackingLayer()
  await OMap.setAction(Action.PAN)
}

async function showOperations(): Promise<void> {
  await leave()
  await open(MAP_TOPO_SWITCH_TYPE)
}

/** What was chosen for one way to clean up is forgotten with the next one. */
async function open(type: string, touchType: TouchType = TouchType.NULL): Promise<void> {
  const options = { isFullScreen: false, resetToolModuleData: true, touchType }
  await ToolbarDispatcher.getParams().setToolbarVisible?.(true, type, options)
}

/**
 * The road has to be named to the engine before the action for its nodes is set. The bar opens
 * before light is called, since EDIT_NODE is one of its items.
 */
async function editObject({ id, layerInfo }: SelectedObject): Promise<void> {
  await OMap.appointEditGeometry(id, layerInfo.path)
  await OMap.setAction(Action.VERTEXEDIT)
  await open(MAP_TOPO_OBJECT_EDIT_SELECTED)
  // Once this one is done, or deleted, the next one can be touched.
  askForRoad()
  light('EDIT_NODE')
  await uncoverEdited()
}

function askForFactor(id: number): void {
  const { SMOOTH_FACTOR, CONFIRM, CANCEL, SMOOTH_NUMBER_NEED_BIGGER_THAN_2 } = words().Prompt
  GLOBAL.InputDialog?.setDialogVisible(true, {
    title: SMOOTH_FACTOR,
    confirmBtnTitle: CONFIRM,
    cancelBtnTitle: CANCEL,
    returnKeyType: 'done',
    keyboardAppearance: 'dark',
    keyboardType: 'numeric',
    confirmAction(text) {
      // Only digits count, so "2.5", "-3" and an empty text become 0 and are refused like 1 or 11.
      // Whole numbers from 2 to 10 pass.
      const smooth = /^\d+$/.test(text) ? Number(text) : 0
      if (smooth < 2 || smooth > 10) {
        Toast.show(SMOOTH_NUMBER_NEED_BIGGER_THAN_2)
        // The answer false marks the input as refused; true is given once it is accepted.
        return false
      }
      // Looked up when the user confirms, not when the dialog opens, as the target may be gone by
      // then.
      const dataset = roadTarget()
      if (dataset) void finish(() => OMap.smoothLine({ id, smooth, ...dataset }))
      return true
    },
    cancelAction: showOperations,
  })
}

/** The next road can be chosen at once. */
async function finish(work: () => Promise<boolean>): Promise<void> {
  // The work comes as a function so that the selection is cleared before the engine starts.
  // editCancel follows whether or not the work succeeded, so no noted road is left over for the
  // next one.
  await OMap.clearSelection()
  await tell(work())
  await cleaningAction.editCancel()
}

async function tell(work: Promise<boolean>): Promise<void> {
  const { Prompt, Application } = words()
  // Success is announced here; the two texts handed to succeeds are for a failure and for work
  // that changed nothing.
  if (await succeeds(work, Prompt.EDIT_FAILED, Application.NOTHING_TO_CHANGE)) say('EDIT_SUCCESS')
}
