import { createAction, createReducer } from '@reduxjs/toolkit'
import { setter } from '../setter'

/** An invitation to work on a map together, as it was received or sent. */
export interface CoworkInvitation {
  /** The account on this device that it belongs to. */
  userId: string
  coworkId: string
  module: string
  mapName: string
  /** Milliseconds since 1970. */
  time: number
  talkId: string
  /** Who has invited. */
  user: { id: string; name: string }
}

export interface CoworkState {
  invites: Record<string, CoworkInvitation[]>
}

export const ADD_COWORK_INVITE = createAction<CoworkInvitation>('ADD_COWORK_INVITE')
export const DELETE_COWORK_INVITE =
  createAction<Pick<CoworkInvitation, 'userId' | 'coworkId'>>('DELETE_COWORK_INVITE')

/** Invitations of each account that nobody has dismissed yet. */
export const cowork = createReducer<CoworkState>({ invites: {} }, (on) => {
  on.addCase(ADD_COWORK_INVITE, ({ invites }, { payload }) => {
    const own = Object.hasOwn(invites, payload.userId) ? invites[payload.userId]! : []
    if (own.some(({ coworkId }) => coworkId === payload.coworkId)) return
    return { invites: { ...invites, [payload.userId]: [...own, payload] } }
  }).addCase(DELETE_COWORK_INVITE, ({ invites }, { payload: { userId, coworkId } }) => {
    const own = Object.hasOwn(invites, userId) ? invites[userId]! : []
    const place = own.findIndex((invitation) => invitation.coworkId === coworkId)
    if (place >= 0) own.splice(place, 1)
  })
})

export const addInvite = setter(ADD_COWORK_INVITE)
export const deleteInvite = setter(DELETE_COWORK_INVITE)
