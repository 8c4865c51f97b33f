/*
 * Lets callers walk through the loaded symbol libraries by ids. They start at the root group of a
 * library and go on to inner groups and symbols, each held together with its kind, which leads
 * back to the library. A library and its root group are the same held object, so the methods of
 * both take the same id. Whatever would change a library is refused.
 */
import { DataError } from '../data/DataError'
import { onLibraries, symbolsIn } from '../symbols/symbolSet'
import type { AnySymbol, SymbolGroup, SymbolKind, SymbolLibrary } from '../symbols/types'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'

/**
 * The two forms are told apart by whether symbol or group is present, and kind is there in both.
 */
type Held = { kind: SymbolKind; symbol: AnySymbol } | { kind: SymbolKind; group: SymbolGroup }

/** Symbol types by the codes that others know: markers, lines, fills. */
const codes: Record<SymbolKind, number> = { marker: 0, line: 1, fill: 2 }

/** The symbol libraries of the open map. They are read here; what comes into them comes out of files. */
export function createSymbolObjects(held: HeldObjects) {
  const objects = new Handles<Held>('symbol')
  let libraries: readonly SymbolLibrary[] = []
  // Held objects point into the old libraries, so they are let go with them and callers have to
  // start again from a root.
  onLibraries((all) => {
    libraries = all
    objects.letGo()
  })

  /** A later library is drawn with before an earlier one. */
  const libraryOf = (kind: SymbolKind): SymbolLibrary => {
    // With two libraries of a kind, only the later one can be reached from here.
    const library = libraries.findLast((each) => each.kind === kind)
    if (!library) throw new DataError('NotFound', `There are no symbols for a ${kind}`)
    return library
  }
  const root = (kind: SymbolKind) => objects.hold({ kind, group: libraryOf(kind).root }, kind)
  const kindOf = (id: string) => objects.of(id).kind
  const symbol = (id: string): AnySymbol => {
    const object = objects.of(id)
    if ('symbol' in object) return object.symbol
    throw new DataError('WrongKind', 'This is no symbol')
  }
  // Answers the held object with its kind, not the bare group, hence group(id).group below.
  const group = (id: string) => {
    const object = objects.of(id)
    if ('group' in object) return object
    throw new DataError('WrongKind', 'This is no group of symbols')
  }
  // Takes undefined, so that the searches below can pass on what they found and a miss becomes
  // NotFound in one place.
  const holdSymbol = (kind: SymbolKind, found: AnySymbol | undefined) => {
    if (!found) throw new DataError('NotFound', 'There is no such symbol')
    return objects.hold({ kind, symbol: found }, `${kind} ${found.id}`)
  }
  const holdGroup = (kind: SymbolKind, found: SymbolGroup | undefined) => {
    if (!found) throw new DataError('NotFound', 'There is no such group of symbols')
    return objects.hold({ kind, group: found })
  }
  const all = (id: string) => symbolsIn(group(id).group)
  // Lists the inner groups at all depths, each before its own children. The group it starts from
  // isn't among them.
  const groupsIn = ({ groups }: SymbolGroup): SymbolGroup[] =>
    groups.flatMap((each) => [each, ...groupsIn(each)])
  // Groups are compared as objects, not by name, so two of the same name keep their own parents.
  // The root is in no list and gives undefined.
  const parentOf = (kind: SymbolKind, inner: SymbolGroup) => {
    const { root: top } = libraryOf(kind)
    return [top, ...groupsIn(top)].find(({ groups }) => groups.includes(inner))
  }
  // Being async, it answers with a rejected promise instead of throwing at the call, whatever
  // arguments come.
  const refuse = async (_id: string, ..._more: unknown[]): Promise<boolean> => {
    throw new DataError('ReadOnly', 'Symbols come into the library of a map out of files')
  }
  /** Symbols live as long as their library. */
  const dispose = async (id: string) => void objects.of(id)
  // Disposing only looks the id up and lets nothing go, so others who have the same id can go on
  // using it.
  const end = { dispose }

  return {
    JSResources: {
      // No library has to be named first: this and the three getters below start from the current
      // ones and pay no heed to an id.
      createObj: async () => root('marker'),
      dispose: async () => {},
      getFillLibrary: async (_id: string) => root('fill'),
      getLineLibrary: async (_id: string) => root('line'),
      getMarkerLibrary: async (_id: string) => root('marker'),
      getWorkspace: async (_id: string) => held.the('workspace'),
    },
    JSSymbol: {
      ...end,
      /** Layers and objects choose their symbols by id: there is nothing to be drawn here. */
      draw: refuse,
      getID: async (id: string) => symbol(id).id,
      getName: async (id: string) => symbol(id).name,
      getType: async (id: string) => codes[kindOf(id)],
      getLibrary: async (id: string) => root(kindOf(id)),
      toString: async (id: string) => symbol(id).name,
    },
    JSSymbolFill: end,
    JSSymbolLine: end,
    JSSymbolMarker: {
      ...end,
      /** In layout units, of a size in millimetres, and back. */
      computeDisplaySize: async (id: string, size: number) => symbol(id) && size * (96 / 25.4),
      // There are 96 units and 25.4 millimetres to an inch, so 96 units give 25.4 and 10
      // millimetres give about 37.8. Looking up the symbol first makes the id of a group fail.
      computeSymbolSize: async (id: string, size: number) => symbol(id) && size / (96 / 25.4),
      getCount: async (id: string) => {
        const marker = symbol(id)
        // Symbols without paths count as 0 instead of failing.
        return 'paths' in marker ? marker.paths.length : 0
      },
      getOrigin: async (id: string) => {
        const marker = symbol(id)
        if (!('box' in marker)) throw new DataError('WrongKind', `${marker.name} is no marker`)
        // Without an anchor of its own a marker is held by the middle of its square box: a box of
        // 100 gives 50, 50.
        const [x, y] = marker.anchor ?? [marker.box / 2, marker.box / 2]
        return { x, y }
      },
      setOrigin: refuse,
    },
    JSSymbolLibrary: {
      add: refuse,
      addToGroup: refuse,
      clear: refuse,
      fromFile: refuse,
      moveTo: refuse,
      remove: refuse,
      // Number lets a caller pass "12" as well as 12. Text that is no number becomes NaN, which
      // equals no id.
      contains: async (id: string, wanted: number) => all(id).some((each) => each.id === Number(wanted)),
      // Searches at all depths below the group, but the group itself isn't found by its own name.
      findGroup: async (id: string, name: string) =>
        holdGroup(
          kindOf(id),
          groupsIn(group(id).group).find((each) => each.name === name),
        ),
      findSymbol: async (id: string, wanted: number) =>
        holdSymbol(
          kindOf(id),
          all(id).find((each) => each.id === Number(wanted)),
        ),
      // Of several symbols with one name the first is answered.
      findSymbolWithName: async (id: string, name: string) =>
        holdSymbol(
          kindOf(id),
          all(id).find((each) => each.name === name),
        ),
      getRootGroup: async (id: string) => root(kindOf(id)),
    },
    JSSymbolFillLibrary: end,
    JSSymbolLineLibrary: end,
    JSSymbolMarkerLibrary: end,
    JSSymbolGroup: {
      ...end,
      // Places count from 0 among the symbols directly in this group. One outside the list finds
      // undefined and ends as NotFound.
      get: async (id: string, place: number) => holdSymbol(kindOf(id), group(id).group.symbols[place]),
      /** A group and the groups in it go by one id. */
      getChildGroups: async (id: string) => group(id) && id,
      getCount: async (id: string) => group(id).group.symbols.length,
      getLibrary: async (id: string) => root(kindOf(id)),
      getName: async (id: string) => group(id).group.name,
      // For a root this rejects with NotFound, since it has no parent.
      getParent: async (id: string) => holdGroup(kindOf(id), parentOf(kindOf(id), group(id).group)),
      indexOf: async (id: string, wanted: number) =>
        group(id).group.symbols.findIndex((each) => each.id === Number(wanted)),
    },
    JSSymbolGroups: {
      ...end,
      contains: async (id: string, name: string) => group(id).group.groups.some((each) => each.name === name),
      create: refuse,
      // Looks only at the direct children, unlike findGroup, which goes deeper.
      getByName: async (id: string, name: string) =>
        holdGroup(
          kindOf(id),
          group(id).group.groups.find((each) => each.name === name),
        ),
      getByIndex: async (id: string, place: number) => holdGroup(kindOf(id), group(id).group.groups[place]),
      // Counts the child groups, where getCount of JSSymbolGroup counts the symbols under the same
      // id.
      getCount: async (id: string) => group(id).group.groups.length,
      // Answers -1 when no child has the name, where getByName rejects.
      indexOf: async (id: string, name: string) =>
        group(id).group.groups.findIndex((each) => each.name === name),
      remove: refuse,
    },
  }
}
