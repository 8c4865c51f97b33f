/*
 * Keeps the orientation and screen size in the store, measured at first and replaced whole
 * whenever an orientation is set.
 */
import { createAction, createReducer } from '@reduxjs/toolkit'
import { screen } from '@/utils/screen'
import type { Done, Operation } from '../Operation'

export interface DeviceRecord {
  /** "PORTRAIT", "LANDSCAPE", "LANDSCAPE-LEFT", "LANDSCAPE-RIGHT" and others. */
  orientation: string
  width: number
  height: number
}

export const SHOW_SET = createAction<DeviceRecord>('SHOW_SET')

/**
 * Given to the reducer as a function, so the screen isn't measured while the module loads.
 */
function initial(): { device: DeviceRecord } {
  const width = screen.getScreenWidth()
  const height = screen.getScreenHeight()
  return { device: { orientation: height > width ? 'PORTRAIT' : 'LANDSCAPE', width, height } }
}

/** How the device is held, and the size of the screen that way round. */
export const device = createReducer(initial, (on) => {
  on.addCase(SHOW_SET, (_, { payload }) => ({ device: payload }))
})

export const setShow =
  ({ orientation }: { orientation?: string } = {}, done?: Done): Operation =>
  async (dispatch) => {
    screen.setOrientation(orientation)
    // Without an orientation the stored record stays as it is, but done still runs.
    if (orientation) {
      const sides = [screen.getScreenWidth(orientation), screen.getScreenHeight(orientation)]
      // Sorting makes the order of the measured sides irrelevant: 360 and 800 give width 800 for
      // "LANDSCAPE-LEFT", 360 for "PORTRAIT".
      const [short, long] = [Math.min(...sides), Math.max(...sides)]
      const isAcross = orientation.startsWith('LANDSCAPE')
      dispatch(SHOW_SET({ orientation, width: isAcross ? long : short, height: isAcross ? short : long }))
    }
    done?.()
  }
