import { createAction, createReducer } from '@reduxjs/toolkit'
import type { UserRecord } from '@/bridge/ConfigUtils'
import { ConfigUtils } from '@/bridge/EngineBridge'
import type { Done, Operation } from '../Operation'

export type { UserRecord }

export interface UserState {
  /** An empty record until the accounts are loaded. */
  currentUser: Partial<UserRecord>
  /** The newest first, one for each user name. */
  users: UserRecord[]
}

interface NextUser {
  currentUser: Partial<UserRecord>
  users: UserRecord[]
}

export const USER_SET = createAction<NextUser>('USER_SET')
export const USERS_SET = createAction<UserRecord[]>('USERS_SET')
export const USER_DELETE = createAction<UserRecord[]>('USER_DELETE')

const initial: UserState = { currentUser: {}, users: [] }

/** The account at work and those that have logged in on this device. Passwords are only in the credential store. */
export const user = createReducer(initial, (on) => {
  on.addCase(USER_SET, (_, { payload }) => payload)
    .addCase(USERS_SET, (state, { payload }) => {
      state.users = payload
      if (payload[0]) state.currentUser = payload[0]
    })
    .addCase(USER_DELETE, (state, { payload }) => {
      state.users = payload
    })
})

/** Makes an account the current one. A password that comes with it goes to the credential store alone. */
export const setUser =
  (record: Partial<UserRecord> = {}, done?: Done): Operation =>
  async (dispatch, getState) => {
    const users = [...getState().user.users]
    const before = users.findIndex(({ userName }) => userName === record.userName)
    if (before >= 0) users.splice(before, 1)
    const listed = isNamed(record) ? [record, ...users] : users
    dispatch(USER_SET({ currentUser: withoutPassword(record), users: listed.map(withoutPassword) }))
    await ConfigUtils.recordUsers(listed)
    done?.()
  }

/** The accounts as they were stored; the first becomes the current one. */
export const setUsers =
  (users: UserRecord[] = [], done?: Done): Operation =>
  async (dispatch) => {
    dispatch(USERS_SET(users.map(withoutPassword)))
    done?.()
  }

/** Forgets an account and its password. It takes the record as it is listed. */
export const deleteUser =
  (record: UserRecord, done?: Done): Operation =>
  async (dispatch, getState) => {
    const users = [...getState().user.users]
    const text = JSON.stringify(withoutPassword(record))
    const place = users.findIndex((each) => JSON.stringify(each) === text)
    if (place < 0) console.warn('deleteUser: this account is not listed')
    else {
      users.splice(place, 1)
      dispatch(USER_DELETE(users))
      await ConfigUtils.recordUsers(users)
    }
    done?.()
  }

function isNamed(record: Partial<UserRecord>): record is UserRecord {
  return Boolean(record.userName)
}

function withoutPassword<Account extends Partial<UserRecord>>({ password, ...record }: Account) {
  return record as Omit<Account, 'password'> & Account
}
