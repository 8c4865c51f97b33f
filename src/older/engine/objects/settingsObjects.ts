/*
 * Gives each settings object an empty record in the shared settings table and lets callers fill
 * and read it key by key through its id. Values are stored unchecked, and a key that was never set
 * reads as undefined.
 */
import type { HeldObjects } from './HeldObjects'
import { settingFields } from './settingFields'

/** Settings that a caller fills one by one before an operation takes them all. */
export function createSettingsObjects(held: HeldObjects) {
  const { settings } = held
  const { set, get, getIn } = settingFields(held)

  return {
    JSDatasourceConnectionInfo: {
      createObj: async () => ({ datasourceConnectionInfoId: settings.hold({}) }),
      setServer: set('server'),
      setEngineType: set('engineType'),
      setAlias: set('alias'),
      getServer: get('server'),
      getEngineType: get('engineType'),
      getAlias: get('alias'),
    },
    JSCoordSysTransParameter: { createObj: async () => settings.hold({}) },
    JSWorkspaceConnectionInfo: {
      // A setter and its getter meet in the key, not in their names. After setType(id, 3), getType
      // answers { Type: 3 }, while the getters of the datasource class answer the bare value.
      createJSObj: async () => ({ ID: settings.hold({}) }),
      setType: set('Type'),
      setServer: set('Server'),
      setName: set('Name'),
      setUser: set('User'),
      setPassWord: set('Password'),
      getType: getIn('Type'),
      getServer: getIn('Server'),
      getName: getIn('Name'),
      getUser: getIn('User'),
      getPassword: getIn('Password'),
    },
  }
}
