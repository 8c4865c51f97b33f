/*
 * Describes the symbol classes, from the resources of a workspace down to single symbols.
 * Resources lead to the fill, line and marker libraries, a library leads to its root group and to
 * symbols, and groups lead to child groups and back to their parent and library. Answers that are
 * again such objects share the small row constants below, so a change to one of those reaches each
 * operation that uses it.
 */
import type { ClassTable } from '../makeClasses'

/**
 * A row whose answer becomes a `Symbol`. `as const` keeps the class name a literal, which the
 * types need to find the class it stands for.
 */
const symbol = { makes: 'Symbol', answers: '*' } as const
const group = { makes: 'SymbolGroup', answers: '*' } as const
const library = { makes: 'SymbolLibrary', answers: '*' } as const
/**
 * Spread into classes that add nothing but their own `dispose` to what their base offers. That
 * `dispose` takes the place of the base's one in the object's type.
 */
const end = { operations: { dispose: {} } } as const

/** The symbols that maps are drawn with. */
export const symbols = {
  Resoures: {
    module: 'JSResources',
    handle: '_OVResourcesId',
    operations: {
      createObj: { free: true, makes: 'Resoures', answers: '*' },
      dispose: { free: true },
      getFillLibrary: library,
      getLineLibrary: library,
      getMarkerLibrary: library,
      getWorkspace: { makes: 'Workspace', answers: '*' },
    },
  },
  Symbol: {
    operations: {
      dispose: {},
      draw: { answers: '*' },
      getID: { answers: '*' },
      getLibrary: library,
      getName: { answers: '*' },
      getType: { answers: '*' },
      setSymbolStyle: { calls: 'draw', takes: ['_OVGeoStyleId'], answers: '*' },
      toString: { answers: '*' },
    },
  },
  SymbolFill: { base: 'Symbol', ...end },
  SymbolLine: { base: 'Symbol', ...end },
  SymbolMarker: {
    base: 'Symbol',
    operations: {
      dispose: {},
      computeDisplaySize: { answers: '*' },
      computeSymbolSize: { answers: '*' },
      getCount: { answers: '*' },
      getOrigin: { answers: '*' },
      setOrigin: {},
    },
  },
  SymbolLibrary: {
    operations: {
      add: { takes: ['_OVSymbolId'], answers: '*' },
      addToGroup: { takes: ['_OVSymbolId', '_OVSymbolGroupId'], answers: '*' },
      clear: {},
      contains: { answers: '*' },
      findGroup: group,
      findSymbol: symbol,
      findSymbolWithName: symbol,
      fromFile: { answers: '*' },
      getRootGroup: group,
      moveTo: { takes: ['', '_OVSymbolGroupId'], answers: '*' },
      remove: { answers: '*' },
    },
  },
  SymbolFillLibrary: { base: 'SymbolLibrary', ...end },
  SymbolLineLibrary: { base: 'SymbolLibrary', ...end },
  SymbolMarkerLibrary: { base: 'SymbolLibrary', ...end },
  SymbolGroup: {
    operations: {
      dispose: {},
      get: symbol,
      getChildGroups: { makes: 'SymbolGroups', answers: '*' },
      getCount: { answers: '*' },
      getLibrary: library,
      getName: { answers: '*' },
      getParent: group,
      indexOf: { answers: '*' },
    },
  },
  SymbolGroups: {
    operations: {
      dispose: {},
      contains: { answers: '*' },
      create: group,
      get: {
        plan(...which: (string | number)[]) {
          // Exactly one argument is accepted, since its type alone picks the method; none or two
          // throw before anything is planned.
          if (which.length !== 1) throw new Error('请传入参数：名称或者序号')
          // A string is a name even if it holds digits: '2' goes to `getByName`, 2 goes to
          // `getByIndex`.
          return [typeof which[0] === 'string' ? 'getByName' : 'getByIndex', which[0]] as const
        },
        ...group,
      },
      getCount: { answers: '*' },
      indexOf: { answers: '*' },
      remove: { answers: '*' },
    },
  },
} as const satisfies Record<string, ClassTable>
