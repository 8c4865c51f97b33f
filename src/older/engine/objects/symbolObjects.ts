/*
 * Lets callers browse, draw and change the symbol libraries of the open map through ids. An id for
 * a group stores only its kind and the names leading to it, and one for a symbol keeps what was
 * found; both are looked up anew in the current libraries at each use. Changes go through
 * OMap.changeSymbolLibrary with a function that makes a new library from the one it is given. The
 * libraries read here arrive through onLibraries. Both tables of ids are emptied when the map is
 * replaced.
 */
import { DataError } from '@/engine/data/DataError'
import { defaultStyle } from '@/engine/document/defaultStyle'
import { styledBy } from '@/engine/document/styleRecord'
import { samplePicture } from '@/engine/symbols/samplePicture'
import { freeId, withGroup, withoutSymbol, withSymbol } from '@/engine/symbols/symbolLibrary'
import { onLibraries, symbolsIn } from '@/engine/symbols/symbolSet'
import type { AnySymbol, SymbolGroup, SymbolKind, SymbolLibrary } from '@/engine/symbols/types'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'
import type { Services } from './Services'

/** A library, one of its groups, or all groups within one: known by the names that lead there from the top. */
interface HeldGroup {
  kind: SymbolKind
  /**
   * Empty for the top group; ['Roads', 'Main'] is the group Main within Roads.
   */
  way: readonly string[]
}
interface HeldSymbol {
  kind: SymbolKind
  /** As it was when somebody found it: it can be added again after it has gone. */
  found: AnySymbol
}

/** Symbol types by the codes that others know: markers, lines, fills. */
const codes: Record<SymbolKind, number> = { marker: 0, line: 1, fill: 2 }

/** Of pictures, twice as fine as they are shown. */
const usualRoom = { width: 60, height: 30, ratio: 2 }

/** The symbol libraries of the open map. What is changed in them is kept beside the map at once. */
export function createSymbolObjects(held: HeldObjects, { OMap }: Pick<Services, 'OMap'>) {
  const symbols = new Handles<HeldSymbol>('symbol')
  const groups = new Handles<HeldGroup>('group of symbols')
  // Both tables go together, as ids from either refer to the libraries of the same map.
  const letGo = () => {
    symbols.letGo()
    groups.letGo()
  }
  held.session.events.on('mapReplaced', letGo)
  // Replaced as a whole at each announcement, so a library taken from it shouldn't be kept from
  // one call to the next.
  let libraries: readonly SymbolLibrary[] = []
  onLibraries((all) => {
    libraries = all
  })

  /** A later library is drawn with before an earlier one. */
  const libraryOf = (kind: SymbolKind): SymbolLibrary => {
    const library = libraries.findLast((each) => each.kind === kind)
    if (!library) throw new DataError('NotFound', `There are no symbols for a ${kind}`)
    return library
  }
  // The key is made of all that the id stands for. The first part keeps a library apart from its
  // top group, though both have an empty way, and JSON keeps ['a', 'b'] apart from ['a,b'].
  const holdGroup = (as: 'library' | 'group' | 'groups', kind: SymbolKind, way: readonly string[] = []) =>
    groups.hold({ kind, way }, JSON.stringify([as, kind, way]))
  const holdSymbol = (kind: SymbolKind, found: AnySymbol | undefined) => {
    if (!found) throw new DataError('NotFound', 'There is no such symbol')
    return symbols.hold({ kind, found }, `${kind} ${found.id}`)
  }
  // Walks down from the root by one name at a time; an empty way answers the root itself. Once a
  // group on the way is gone or renamed, ids that lead through it fail here.
  const group = (id: string): SymbolGroup => {
    const { kind, way } = groups.of(id)
    return way.reduce((above: SymbolGroup, name) => {
      const inner = above.groups.find((each) => each.name === name)
      if (!inner) throw new DataError('NotFound', `There is no group "${name}" any more`)
      return inner
    }, libraryOf(kind).root)
  }
  // Makes an id for a child by adding its name to the way of the group above.
  const within = (id: string, inner: SymbolGroup | undefined) => {
    if (!inner) throw new DataError('NotFound', 'There is no such group of symbols')
    const { kind, way } = groups.of(id)
    return holdGroup('group', kind, [...way, inner.name])
  }
  const allIn = (id: string) => symbolsIn(group(id))
  /** As it is in the library now. */
  const symbol = (id: string): AnySymbol => {
    const { kind, found } = symbols.of(id)
    // The current state wins, so a changed anchor shows at once. The state from when it was found
    // serves only when the library no longer has its id.
    return symbolsIn(libraryOf(kind).root).find((each) => each.id === found.id) ?? found
  }
  const marker = (id: string) => {
    const found = symbol(id)
    // Only markers have a box, so this both refuses the other kinds and tells the compiler which
    // type remains.
    if (!('box' in found)) throw new DataError('WrongKind', `${found.name} is no marker`)
    return found
  }
  // A number is compared with the place and a string with the name, so '2' looks for a group
  // called 2 and not for the third one.
  const named = (id: string, which: string | number) =>
    group(id).groups.find(({ name }, place) => (typeof which === 'number' ? place : name) === which)

  /** Its id there: another one where its own is taken. */
  const add = async (id: string, added: string, into = id): Promise<number> => {
    const { kind } = groups.of(id)
    const { way, kind: target } = groups.of(into)
    const { kind: given } = symbols.of(added)
    // The symbol and both groups must be of one kind, since a single library is changed below.
    if (given !== kind || target !== kind)
      throw new DataError('WrongKind', `A library for a ${kind} takes no ${given}`)
    // Called for its error alone: a target that has gone is refused before the change begins.
    group(into)
    let free = 0
    await OMap.changeSymbolLibrary(kind, (library) => {
      // The id is chosen within the change, against the very library that will take the symbol,
      // and carried out through the outer variable. The symbol is copied, so the one it was made
      // from keeps its own id.
      free = freeId(library, symbol(added).id)
      const next = { ...symbol(added), id: free }
      return withGroup(library, way, (each) => ({ ...each, symbols: [...each.symbols, next] }))
    })
    return free
  }
  /** With two numbers in that size, with a style in that. */
  const draw = async (id: string, first: string | number, height?: number): Promise<string> => {
    const { kind } = symbols.of(id)
    const plain = defaultStyle(0)
    const drawn = { symbol: symbol(id) }
    // Width and height replace the usual ones, while the ratio stays: 40 and 20 give a picture for
    // 40 by 20 at ratio 2. Without a height, the first argument is taken as the id of a held look.
    if (typeof first === 'number' && height !== undefined)
      return samplePicture(kind, plain, { ...usualRoom, width: first, height }, drawn)
    return samplePicture(kind, styledBy(plain, held.looks.of(String(first ?? ''))), usualRoom, drawn)
  }
  /** All ways to symbols begin here: a map that was just opened may still be reading its own. */
  const libraryFor = (kind: SymbolKind) => async (_id: string) => {
    await OMap.symbolsDrawn()
    return holdGroup('library', kind)
  }
  // Only the id is let go; the symbol stays in its library.
  const disposeSymbol = { dispose: async (id: string) => symbols.letGo((_, each) => each === id) }
  const disposeGroup = { dispose: async (id: string) => groups.letGo((_, each) => each === id) }

  return {
    JSResources: {
      createObj: async () => held.settings.hold({}),
      // Ends all ids of symbols and groups, not just those that came from this object.
      dispose: async () => letGo(),
      getFillLibrary: libraryFor('fill'),
      getLineLibrary: libraryFor('line'),
      getMarkerLibrary: libraryFor('marker'),
      getWorkspace: async (_id: string) => held.the('workspace'),
    },
    JSSymbol: {
      ...disposeSymbol,
      /** Answers the address of a picture. */
      draw,
      getID: async (id: string) => symbol(id).id,
      getName: async (id: string) => symbol(id).name,
      getType: async (id: string) => codes[symbols.of(id).kind],
      getLibrary: async (id: string) => holdGroup('library', symbols.of(id).kind),
      toString: async (id: string) => symbol(id).name,
    },
    JSSymbolFill: disposeSymbol,
    JSSymbolLine: disposeSymbol,
    JSSymbolMarker: {
      ...disposeSymbol,
      /** In layout units, of a size in millimetres, and back. */
      computeDisplaySize: async (id: string, size: number) => symbol(id) && size * (96 / 25.4),
      // A size of 96 units gives 25.4 millimetres, as 96 of them make an inch. The symbol is
      // looked up only so that an unknown id fails; its own size plays no part.
      computeSymbolSize: async (id: string, size: number) => symbol(id) && size / (96 / 25.4),
      getCount: async (id: string) => {
        const found = symbol(id)
        // Symbols that aren't drawn from paths count as 0.
        return 'paths' in found ? found.paths.length : 0
      },
      getOrigin: async (id: string) => {
        // Without an anchor the middle of the square counts: a box of 24 gives 12 and 12. The box
        // must stand first in the pattern, because the default is worked out from it.
        const { box, anchor: [x, y] = [box / 2, box / 2] } = marker(id)
        return { x, y }
      },
      /** What of the drawing lies on the place of an object, in units of its square. */
      async setOrigin(id: string, x: number, y: number) {
        if (!Number.isFinite(x) || !Number.isFinite(y))
          throw new DataError('BadValue', 'An origin consists of two numbers')
        // Refuses other kinds before the change begins. The marker is read again inside it, so
        // that the anchor is added to its latest state.
        marker(id)
        await OMap.changeSymbolLibrary('marker', (library) =>
          withSymbol(library, { ...marker(id), anchor: [x, y] }),
        )
      },
    },
    JSSymbolLibrary: {
      add: async (id: string, added: string) => add(id, added),
      addToGroup: add,
      /** Layers go on drawing with the symbols that the application brings. */
      async clear(id: string) {
        // The root group itself stays and is only emptied, as other ways start from it.
        await OMap.changeSymbolLibrary(groups.of(id).kind, (library) => ({
          ...library,
          root: { ...library.root, symbols: [], groups: [] },
        }))
      },
      /** Reads the map's own library anew. False: it has none. */
      fromFile: async (id: string) => OMap.readSymbolLibrary(groups.of(id).kind),
      async moveTo(id: string, moved: number, into: string) {
        const [{ kind }, { way, kind: target }] = [groups.of(id), groups.of(into)]
        // Ids may come as text, so they are made numbers before the strict comparison.
        const found = allIn(id).find((each) => each.id === Number(moved))
        // A missing symbol or a library of another kind answers false, whereas a target group that
        // has gone throws in the next line.
        if (!found || kind !== target) return false
        group(into)
        // Taking out comes before putting in: the symbol keeps its id, so the other order would
        // remove it from its new place as well.
        await OMap.changeSymbolLibrary(kind, (library) =>
          withGroup(withoutSymbol(library, found.id), way, (each) => ({
            ...each,
            symbols: [...each.symbols, found],
          })),
        )
        return true
      },
      async remove(id: string, gone: number) {
        if (!allIn(id).some((each) => each.id === Number(gone))) return false
        await OMap.changeSymbolLibrary(groups.of(id).kind, (library) => withoutSymbol(library, Number(gone)))
        return true
      },
      contains: async (id: string, wanted: number) => allIn(id).some((each) => each.id === Number(wanted)),
      findGroup: async (id: string, name: string) => {
        // Searches each group to its full depth before the next one beside it. If A holds a B and
        // another B follows A at the top, a search from there answers ['A', 'B'].
        const find = (above: SymbolGroup, way: readonly string[]): readonly string[] | undefined => {
          for (const inner of above.groups) {
            const there = [...way, inner.name]
            const found = inner.name === name ? there : find(inner, there)
            if (found) return found
          }
          return undefined
        }
        const way = find(group(id), [])
        if (!way) throw new DataError('NotFound', `There is no group "${name}" of symbols`)
        return holdGroup('group', groups.of(id).kind, way)
      },
      findSymbol: async (id: string, wanted: number) =>
        holdSymbol(
          groups.of(id).kind,
          allIn(id).find((each) => each.id === Number(wanted)),
        ),
      findSymbolWithName: async (id: string, name: string) =>
        holdSymbol(
          groups.of(id).kind,
          allIn(id).find((each) => each.name === name),
        ),
      // The way starts anew, so this leads to the top of the library from whichever group the id
      // names.
      getRootGroup: async (id: string) => holdGroup('group', groups.of(id).kind),
    },
    JSSymbolFillLibrary: disposeGroup,
    JSSymbolLineLibrary: disposeGroup,
    JSSymbolMarkerLibrary: disposeGroup,
    JSSymbolGroup: {
      ...disposeGroup,
      // A place outside the list gives undefined, which holdSymbol turns into an error.
      get: async (id: string, place: number) => holdSymbol(groups.of(id).kind, group(id).symbols[place]),
      getChildGroups: async (id: string) => {
        const { kind, way } = groups.of(id)
        // The look-up makes sure that the group still exists. The new id has the same way but
        // stands for the groups within it.
        return group(id) && holdGroup('groups', kind, way)
      },
      // Counts the group's own symbols, not those in groups below it.
      getCount: async (id: string) => group(id).symbols.length,
      getLibrary: async (id: string) => holdGroup('library', groups.of(id).kind),
      getName: async (id: string) => group(id).name,
      getParent: async (id: string) => {
        const { kind, way } = groups.of(id)
        if (!way.length) throw new DataError('NotFound', 'The top group lies in no other')
        // Dropping the last name leads one level up: ['A', 'B'] becomes ['A'].
        return holdGroup('group', kind, way.slice(0, -1))
      },
      indexOf: async (id: string, wanted: number) =>
        group(id).symbols.findIndex((each) => each.id === Number(wanted)),
    },
    JSSymbolGroups: {
      ...disposeGroup,
      contains: async (id: string, name: string) => named(id, name) !== undefined,
      async create(id: string, wanted: string) {
        const { kind, way } = groups.of(id)
        const name = String(wanted).trim()
        if (!name) throw new DataError('BadName', 'A group of symbols has a name')
        // Names must differ within one group because ways are made of them. The trimmed name is
        // compared, so ' Roads ' collides with Roads.
        if (named(id, name)) throw new DataError('Exists', `There is a group "${name}" already`)
        await OMap.changeSymbolLibrary(kind, (library) =>
          withGroup(library, way, (each) => ({
            ...each,
            groups: [...each.groups, { name, symbols: [], groups: [] }],
          })),
        )
        return holdGroup('group', kind, [...way, name])
      },
      getByName: async (id: string, name: string) => within(id, named(id, name)),
      getByIndex: async (id: string, place: number) => within(id, named(id, place)),
      getCount: async (id: string) => group(id).groups.length,
      indexOf: async (id: string, name: string) => group(id).groups.findIndex((each) => each.name === name),
      /** By its name or its place, with all that it holds. */
      async remove(id: string, which: string | number) {
        const { kind, way } = groups.of(id)
        // A place is turned into a name before the change, and the filter goes by that name, so a
        // shift of places in between can't hit another group.
        const gone = named(id, which)
        if (!gone) return false
        await OMap.changeSymbolLibrary(kind, (library) =>
          withGroup(library, way, (each) => ({
            ...each,
            groups: each.groups.filter(({ name }) => name !== gone.name),
          })),
        )
        return true
      },
    },
  }
}
