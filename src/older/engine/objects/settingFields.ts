import type { HeldObjects } from './HeldObjects'

/** Operations that fill settings one by one and read them again, by their ids. */
export function settingFields({ settings }: Pick<HeldObjects, 'settings'>) {
  return {
    set: (key: string) => async (id: string, value: unknown) => {
      settings.of(id)[key] = value
    },
    get: (key: string) => async (id: string) => settings.of(id)[key],
    /** The same in a record, as some classes answer it. */
    getIn:
      <Field extends string>(field: Field, key: string = field) =>
      async (id: string) =>
        ({ [field]: settings.of(id)[key] }) as Record<Field, unknown>,
  }
}
