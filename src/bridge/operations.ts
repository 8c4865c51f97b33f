import { type Native, native, type ServiceName } from './registry'

type Operation = (...args: never[]) => unknown

/** An operation's arguments; those with a default may be left out. */
type Arguments<
  Parameters extends readonly unknown[],
  Defaults extends readonly unknown[],
> = Defaults extends readonly [infer Default, ...infer OtherDefaults]
  ? Parameters extends readonly [infer First, ...infer Others]
    ? [Default] extends [undefined]
      ? [First, ...Arguments<Others, OtherDefaults>]
      : [First?, ...Arguments<Others, OtherDefaults>]
    : Parameters
  : Parameters

type Forwarded<Native, Defaults extends readonly unknown[]> = Native extends (
  ...args: infer Parameters
) => infer Answer
  ? (...args: Arguments<Parameters, Defaults>) => Answer
  : never

/**
 * Operations that hand their arguments to the native operation of the same name and its answer back. The table
 * gives each one's defaults in the places of its arguments; undefined: no default. It takes only what the engine has.
 */
export function forward<Name extends ServiceName, const Table extends Record<string, readonly unknown[]>>(
  service: Name,
  table: Table & Record<Exclude<keyof Table, keyof Native<Name>>, 'The engine has no such operation'>,
): {
  [Key in keyof Native<Name> as Key & keyof Table]: Forwarded<Native<Name>[Key], Table[Key & keyof Table]>
} {
  const operations = Object.entries(table).map(([name, defaults]) => [
    name,
    (...args: never[]) => {
      const engine: Record<string, Operation> = native(service)
      return engine[name]!(...withDefaults(args, defaults))
    },
  ])
  return guard(service, Object.fromEntries(operations))
}

function withDefaults(args: never[], defaults: readonly unknown[]): never[] {
  const filled = defaults.map((value, place) => (args[place] === undefined ? value : args[place]))
  return [...(filled as never[]), ...args.slice(defaults.length)]
}

/**
 * Operations whose call may fail before the engine has it: that is written to the log, without the arguments,
 * which can hold passwords, and the caller gets nothing. What the engine itself reports reaches the caller.
 */
export function guard<Operations extends Record<string, Operation>>(
  service: string,
  operations: Operations,
): Operations {
  const guarded = Object.entries(operations).map(([name, operation]) => [
    name,
    (...args: never[]) => {
      try {
        return operation(...args)
      } catch (error) {
        logFailure(`${service}.${name}`, error)
      }
    },
  ])
  return Object.fromEntries(guarded)
}

/** Operations that also keep the engine's own failures to the log: the caller gets nothing. */
export function guardAnswer<Operations extends Record<string, (...args: never[]) => Promise<unknown>>>(
  service: string,
  operations: Operations,
): Operations {
  const guarded = Object.entries(operations).map(([name, operation]) => [
    name,
    (...args: never[]) => operation(...args).catch((error) => logFailure(`${service}.${name}`, error)),
  ])
  return Object.fromEntries(guarded)
}

export function logFailure(operation: string, error: unknown, isCalm = false): void {
  console[isCalm ? 'log' : 'error'](`${operation}: ${error instanceof Error ? error.message : error}`)
}
