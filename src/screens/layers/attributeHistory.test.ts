/*
 * Plays short scripts of edits, undo, redo and revert against a small in-memory table and checks
 * what each step writes. The steps are functions of the layer's history: each answers the cells to
 * write and the history that follows, or undefined if there is nothing to do. The helper applies
 * both, so values and history move together. Fixed scripts pin down exact writes, and random
 * sessions check rules that must hold after any mix of actions.
 */
import { expect, test } from 'vitest'
import { type HistoryStep, historySteps, type LayerHistory, withEdit } from '@/store/attributeHistory'
import { LayerUtils } from './LayerUtils'

/** A table with one field of three records, all 0 at first, and the history of its edits. */
function table() {
  const values: Record<string, number> = { x: 0, y: 0, z: 0 }
  let layer: LayerHistory = { layerPath: 'Hydrants', currentIndex: 0, history: [] }
  // Without a step the history stays as it was and the answer is undefined, which the scripts
  // write as "-".
  const write = (step: HistoryStep | undefined) => {
    for (const { params, fieldInfo } of step?.write ?? [])
      values[params.filter!] = Number(fieldInfo[0]!.value)
    layer = step?.after ?? layer
    return step?.write.map(({ params, fieldInfo }) => `${params.filter}${fieldInfo[0]!.value}`).join(' ')
  }
  return {
    values,
    // A getter, because each action replaces the history object, while `values` is one object
    // changed in place.
    get layer() {
      return layer
    },
    /** "x1" writes 1 into x. Answers what a step wrote. */
    act(action: string): string | undefined {
      if (action in historySteps) return write(historySteps[action as keyof typeof historySteps](layer))
      // The first character is the cell and the rest its number, so "x12" writes 12 into x.
      const [filter, value] = [action[0]!, Number(action.slice(1))]
      const change = (content: number) => [{ name: 'flow', value: content }]
      // The former value has to be read here, before the new one is put into the table below, or
      // undo would write the new value again.
      layer = withEdit(layer, {
        mapName: 'Harbour',
        layerPath: 'Hydrants',
        fieldInfo: change(value),
        prevData: change(values[filter]!),
        params: { filter },
      })
      values[filter] = value
      return ''
    },
  }
}

// Behind the colon stands what a step must write, with a comma between two cells. In the last case
// the second revert writes y0 and also x0, although x is 0 already.
test.each([
  ['steps over whole cells', 'x1 x2 y1 undo:y0 undo:x1 undo:x0 undo:- redo:x1 redo:x2 redo:y1 redo:-'],
  ['brings a revert back at once', 'x1 x2 y1 revert:y0,x0 revert:- undo:y1,x2 undo:y0'],
  ['never steps past the first edit', 'x1 undo:x0 y1 undo:y0 undo:-'],
  ['needs one press for each step', 'z1 x1 undo:x0 y1 undo:y0 undo:z0 undo:-'],
  ['never brings back what was undone', 'x1 x2 undo:x1 revert:x0 undo:x1 redo:- undo:x0'],
  ['forgets what was undone with the next edit', 'x1 undo:x0 x2 redo:- undo:x0'],
  ['undoes an edit after a revert, then the revert', 'x1 revert:x0 y1 undo:y0 undo:x1 undo:x0'],
  ['reverts again after a revert and an edit', 'x1 revert:x0 y1 revert:y0,x0 undo:y1,x0 undo:y0 undo:x1'],
])('the history %s', (_, actions) => {
  const { act } = table()
  const steps = actions.split(' ').map((action) => action.split(':'))
  const done = steps.map(([action]) => [action, act(action!)])
  expect(done).toEqual(
    steps.map(([action, wrote = '']) => [action, wrote === '-' ? undefined : wrote.replace(',', ' ')]),
  )
})

test('whatever was done, each press of a lit button changes the table, and undo leads back to the start', () => {
  // A fixed seed gives the same sessions in every run, so a failure can be repeated.
  let seed = 7
  const random = (below: number) => {
    seed = (seed * 1103515245 + 12345) % 2 ** 31
    return Math.floor((seed / 2 ** 31) * below)
  }
  for (let session = 0; session < 300; session++) {
    const edited = table()
    const done: string[] = []
    const press = (action: string) => {
      const before = { ...edited.values }
      edited.act(action)
      done.push(action)
      expect(edited.values, done.join()).not.toEqual(before)
    }
    for (let value = 1; value <= 15; value++) {
      // Half of the draws, 3 to 5, name no button and become edits. Values rise within a session,
      // so an edit always differs from what its cell holds.
      const action = ['undo', 'redo', 'revert'][random(6)]
      const isLit = { undo: LayerUtils.canBeUndo, redo: LayerUtils.canBeRedo, revert: isChanged }[
        action ?? ''
      ]
      if (!isLit) press(`${'xyz'[random(3)]}${value}`)
      else if (isLit(edited.layer)) press(action!)
    }
    while (LayerUtils.canBeUndo(edited.layer)) press('undo')
    expect(edited.values, done.join()).toEqual({ x: 0, y: 0, z: 0 })

    function isChanged() {
      return Object.values(edited.values).some(Boolean)
    }
  }
})
