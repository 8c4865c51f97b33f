import { GeoStyle } from '@/bridge/GeoStyle'
import { logFailure } from '@/bridge/operations'
import { native } from '@/bridge/registry'
import { TextStyle } from '@/bridge/TextStyle'

/** An object of the older interface: it holds nothing but the id of what it stands for. */
export type Held = Record<string, unknown>

/** Makes an object of a class around an id that the engine has answered. */
export type Wrap = (className: string, id: unknown) => Held

/** What an operation sends to the engine, and what it makes of the answer. Its own object's id is sent first. */
export interface Operation {
  /** The engine's name for it, where that is another one. */
  readonly calls?: string
  /** For each argument the field whose value is sent; empty: the argument itself. Without it, all are sent as they are. */
  readonly takes?: readonly string[]
  /** No id of its own is sent. */
  readonly free?: true
  /** The field of the answer that callers get; "*": all of it. Without it they get nothing. */
  readonly answers?: string
  /** The class of the object that is made around what `answers` says. */
  readonly makes?: string
  /** Says by the arguments what is called and sent; null: nothing. */
  plan?(this: Held, ...args: never[]): readonly unknown[] | null
  /** Turns the engine's answer into that of the operation. */
  reads?(answer: never, wrap: Wrap, ...args: never[]): unknown
  /** What the engine refuses reaches the caller. */
  readonly isOpen?: true
  /** Takes the place of all this. */
  does?(this: Held, ...args: never[]): unknown
  /** The same for what answers at once. */
  now?(wrap: Wrap, ...args: never[]): unknown
}

export interface ClassTable {
  /** The engine's name for the class, where it isn't "JS" and the name. */
  readonly module?: string
  /** The field that holds the id, where it isn't "_OV", the name and "Id". In a derived class it is that of the base, too. */
  readonly handle?: string
  /** Stands earlier in the tables. */
  readonly base?: string
  /** Values of the class itself. */
  readonly constants?: object
  /** What each new object has besides its id. */
  readonly starts?: object
  /** Its failures are plain lines of the log. */
  readonly isCalm?: true
  readonly operations: Readonly<Record<string, Operation>>
  /** Those of the class itself, not of its objects. */
  readonly statics?: Readonly<Record<string, Operation>>
}

type Constructor = new () => Held

/** Makes a class out of each table. A failure is written to the log, and then the caller gets nothing. */
export function makeClasses(tables: Readonly<Record<string, ClassTable>>): Record<string, Constructor> {
  const classes: Record<string, Constructor> = {
    GeoStyle: GeoStyle as unknown as Constructor,
    TextStyle: TextStyle as unknown as Constructor,
  }
  const handleOf = (name: string) => tables[name]?.handle ?? `_OV${name}Id`
  const wrap: Wrap = (name, id) =>
    Object.assign(new classes[name]!(), { [handleOf(name)]: id, ...tables[name]?.starts })

  for (const [name, table] of Object.entries(tables)) {
    const Base = table.base ? classes[table.base]! : (Object as unknown as Constructor)
    const made = { [name]: class extends Base {} }[name]!
    const handle = handleOf(name)
    if (table.base) {
      const root = handleOf(table.base)
      if (root !== handle)
        Object.defineProperty(made.prototype, handle, {
          get(this: Held) {
            return this[root]
          },
          set(this: Held, id: unknown) {
            this[root] = id
          },
        })
    }
    Object.assign(made, table.constants)
    const define = (target: object, operations: ClassTable['operations']) => {
      for (const [called, operation] of Object.entries(operations)) {
        const value = operate({ name, handle, called, operation, table }, wrap)
        Object.defineProperty(target, called, { value, writable: true, configurable: true })
      }
    }
    define(made.prototype, table.operations)
    define(made, table.statics ?? {})
    classes[name] = made
  }
  return classes
}

interface Place {
  name: string
  handle: string
  called: string
  operation: Operation
  table: ClassTable
}

function operate({ name, handle, called, operation, table }: Place, wrap: Wrap) {
  const { plan, does, now, free, isOpen } = operation
  if (now) return (...args: never[]) => now(wrap, ...args)
  const module = table.module ?? `JS${name}`
  return async function (this: Held, ...args: never[]) {
    try {
      if (does) return await does.apply(this, args)
      const planned = plan
        ? plan.apply(this, args)
        : [operation.calls ?? called, ...sentOf(args, operation.takes)]
      if (!planned) return undefined
      const [method, ...sent] = planned
      const own = free ? [] : [this[handle]]
      const answer = native('Objects')[`${module}.${method}`]!(...own, ...sent)
      return isOpen ? answer : result(operation, await answer, wrap, args)
    } catch (error) {
      logFailure(`${name}.${called}`, error, table.isCalm)
    }
  }
}

function sentOf(args: readonly unknown[], takes: readonly string[] | undefined): readonly unknown[] {
  if (!takes) return args
  return takes.map((field, place) => (field ? (args[place] as Held)[field] : args[place]))
}

function result({ answers, makes, reads }: Operation, answer: unknown, wrap: Wrap, args: never[]): unknown {
  if (reads) return reads(answer as never, wrap, ...args)
  if (!answers || answer === null) return undefined
  const part = answers === '*' ? answer : (answer as Held)[answers]
  return makes ? wrap(makes, part) : part
}
