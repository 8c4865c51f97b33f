/*
 * Keeps the symbol in use and a list of recent ones, newest first and without duplicates. Choosing
 * a symbol updates both in one action, while restoreSymbol carries only the recent ones and their
 * limit over from a kept state.
 */
import { createAction, createReducer } from '@reduxjs/toolkit'
import { setter } from '../setter'

export interface SymbolRecord {
  id?: number | string
  type?: number | string
  [more: string]: unknown
}

export interface SymbolState {
  currentSymbol: SymbolRecord
  latestSymbols: SymbolRecord[]
  currentSymbols: SymbolRecord[]
  maxLength: number
}

export const SET_CURRENT_SYMBOL = createAction<SymbolRecord>('SET_CURRENT_SYMBOL')
export const SET_CURRENT_SYMBOLS = createAction<SymbolRecord[]>('SET_CURRENT_SYMBOLS')
export const SET_SYMBOLS_MAXLENGTH = createAction<number>('SET_SYMBOLS_MAXLENGTH')

const initial: SymbolState = { currentSymbol: {}, latestSymbols: [], currentSymbols: [], maxLength: 20 }

/** The symbol to draw with, and those used before. */
export const symbol = createReducer(initial, (on) => {
  on.addCase(SET_CURRENT_SYMBOL, (state, { payload }) => {
    state.currentSymbol = payload
    // A symbol without an id becomes the current one but isn't remembered; this also covers the
    // `{}` that stands for no symbol.
    if (!payload.id) return
    // Id and type together identify a symbol. The older entry goes first, so a repeated choice
    // moves to the front.
    const before = state.latestSymbols.findIndex(({ id, type }) => id === payload.id && type === payload.type)
    if (before >= 0) state.latestSymbols.splice(before, 1)
    // A limit of 0 counts as unset and gives 20.
    state.latestSymbols = [payload, ...state.latestSymbols].slice(0, state.maxLength || 20)
  })
    .addCase(SET_CURRENT_SYMBOLS, (state, { payload }) => {
      state.currentSymbols = payload
    })
    .addCase(SET_SYMBOLS_MAXLENGTH, (state, { payload }) => {
      state.maxLength = payload
    })
})

export const restoreSymbol = (kept: SymbolState): SymbolState => ({
  ...kept,
  currentSymbol: {},
  currentSymbols: [],
})

export const setCurrentSymbol = setter(SET_CURRENT_SYMBOL, {})
export const setCurrentSymbols = setter(SET_CURRENT_SYMBOLS, [])
export const setSymbolsMaxLength = setter(SET_SYMBOLS_MAXLENGTH)
