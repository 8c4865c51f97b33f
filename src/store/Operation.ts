import type { ThunkDispatch, UnknownAction } from '@reduxjs/toolkit'
import type { RootState } from './models'

export type Dispatch = ThunkDispatch<RootState, undefined, UnknownAction>

/** What an action operation makes: hand it to `dispatch` and wait for its answer there. */
export type Operation<Answer = void> = (dispatch: Dispatch, getState: () => RootState) => Promise<Answer>

export type Done = () => void
