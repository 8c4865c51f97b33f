/*
 * Holds records of connection settings under ids, for datasources and workspaces alike. A caller
 * creates one, fills it by setters and reads it back; values are kept as they come, unchecked, and
 * a setting that was never filled reads as undefined.
 */
import type { HeldObjects } from './HeldObjects'

/** Settings that a caller fills one by one before an operation takes them all. */
export function createSettingsObjects({ settings }: HeldObjects) {
  // Answers the value wrapped under its key, such as { Server: value }, where plain answers the
  // bare value.
  const get =
    <Key extends string>(key: Key) =>
    async (id: string) =>
      ({ [key]: settings.of(id)[key] }) as Record<Key, unknown>
  const plain = (key: string) => async (id: string) => settings.of(id)[key]
  // Setter and getter meet only through this key, so both must spell it alike.
  const set = (key: string) => async (id: string, value: unknown) => {
    settings.of(id)[key] = value
  }

  return {
    JSDatasourceConnectionInfo: {
      createObj: async () => ({ datasourceConnectionInfoId: settings.hold({}) }),
      setServer: set('server'),
      setEngineType: set('engineType'),
      setAlias: set('alias'),
      getServer: plain('server'),
      getEngineType: plain('engineType'),
      getAlias: plain('alias'),
    },
    JSWorkspaceConnectionInfo: {
      createJSObj: async () => ({ ID: settings.hold({}) }),
      setType: set('Type'),
      setServer: set('Server'),
      setName: set('Name'),
      setUser: set('User'),
      setPassWord: set('Password'),
      getType: get('Type'),
      getServer: get('Server'),
      getName: get('Name'),
      getUser: get('User'),
      getPassword: get('Password'),
    },
  }
}
