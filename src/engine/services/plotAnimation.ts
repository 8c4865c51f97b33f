import { cleanPath, isInside } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import { DataError } from '../data/DataError'
import { showForNow } from '../edit/EditLayer'
import type { Line } from '../geometry/types'
import { actorsOf } from '../plot/animation/actorsOf'
import { animationText, nodesFrom } from '../plot/animation/animationFile'
import { type AnimationFiles, KeptAnimation } from '../plot/animation/KeptAnimation'
import { newNode } from '../plot/animation/newNode'
import { type Clock, Player, pageClock } from '../plot/animation/Player'
import { objectOf, startsOf } from '../plot/animation/poses'
import { soundNode } from '../plot/animation/soundNode'
import type { AnimationNode } from '../plot/animation/types'
import { WayDraft } from '../plot/animation/WayDraft'
import { shownPlotLayer } from '../plot/plotLayer'
import type { Session } from '../session'
import { documentOf } from '../session/place'
import type { ScreenPoint } from '../view/types'

export interface AnimationCreateInfo {
  /** Kind of the node. */
  animationMode: number
  startTime: number
  durationTime: number
  startMode: number
  /** As `endAnimationWayPoint` has answered them. */
  wayPoints: Line
  geoId: number
  layerName: string
  name?: string
}

/** What the list of nodes shows. */
export interface AnimationEntry
  extends Pick<AnimationNode, 'name' | 'animationType' | 'startMode' | 'durationTime'> {
  index: number
  /** The second at which it starts, if taps come as soon as they can. */
  start: number
  /** Its object was deleted: it does nothing. */
  isGone: boolean
}

const kinds = 7

/** The animation of the open map's plot symbols: its nodes, its play, and its files. */
export function createPlotAnimationOperations(
  session: Session,
  { files, clock = pageClock }: { files: AnimationFiles; clock?: Clock },
) {
  const player = new Player(session, clock)
  const draft = new WayDraft(session)
  const kept = new KeptAnimation(session, files)
  let nodes: readonly AnimationNode[] = []
  let saved = nodes
  /** Once what was kept for the open map is there. */
  let ready = Promise.resolve()
  /** Takes back that hidden symbols were shown. */
  let hideAgain = () => {}
  const endLook = () => {
    const hide = hideAgain
    hideAgain = () => {}
    hide()
  }

  const use = (next: readonly AnimationNode[]) => {
    nodes = next
    player.use(next)
    return true
  }
  const change = (next: readonly AnimationNode[]) => {
    kept.keep(next)
    return use(next)
  }
  const settle = () => {
    saved = nodes
    kept.keep([])
  }
  const takeUp = () => {
    const empty: readonly AnimationNode[] = []
    hideAgain = () => {}
    use(empty)
    saved = empty
    ready = kept.read().then((found) => {
      if (nodes === empty && found.length > 0) use(found)
    })
  }
  session.events.on('mapReplaced', takeUp)
  session.events.on('mapSaved', () => nodes !== saved && kept.keep(nodes))
  if (session.document) takeUp()

  const reset = async () => {
    player.reset()
    return true
  }
  const at = (index: number): AnimationNode => {
    const node = nodes[index]
    if (!node) throw new DataError('NotFound', `The animation has no node ${index}`)
    return node
  }
  /** Animations lie in the account's own folder, whatever a map or a file is called. */
  const inAccount = (path: string): string => {
    const clean = cleanPath(path)
    if (!isInside(clean, `${session.account}/Data/Animation`))
      throw new DataError('BadName', 'Animations are kept in the folder of their account')
    return clean
  }

  return {
    /**
     * Symbols of a hidden layer could neither be chosen nor be watched: until `animationClose` they are seen. Answers the
     * path of their layer, if the map has one.
     */
    async animationOpen(): Promise<string | undefined> {
      endLook()
      const plots = shownPlotLayer(documentOf(session))
      if (plots) hideAgain = showForNow(session, plots.path)
      return plots?.path
    },
    /** −1: no plot symbol, 1: one on a point, 2: one that runs over several points. */
    async getGeometryTypeById(layerName: string, geoId: number): Promise<-1 | 1 | 2> {
      const [actor] = (await actorsOf(session, [{ layerName, geoId }])).values()
      if (!actor) return -1
      return actor.look.shape ? 2 : 1
    },
    /** Which symbol of which library an object is drawn as; null when it is no plot symbol. */
    async getPlotSymbol(layerName: string, geoId: number) {
      const [actor] = (await actorsOf(session, [{ layerName, geoId }])).values()
      return actor ? { library: actor.look.library, code: actor.look.code } : null
    },
    /** By kind, how many nodes an object has. */
    async getGeoAnimationTypes(geoId: number, layerName?: string): Promise<number[]> {
      await ready
      return Array.from(
        { length: kinds },
        (_, kind) =>
          nodes.filter(
            (node) =>
              node.animationType === kind &&
              node.geoId === geoId &&
              (layerName === undefined || node.layerName === layerName),
          ).length,
      )
    },

    async createAnimationGo(info: AnimationCreateInfo): Promise<boolean> {
      await ready
      const { animationMode, wayPoints, name = `${nodes.length + 1}`, ...common } = info
      if ((await actorsOf(session, [common])).size === 0)
        throw new DataError('NotFound', 'There is no such plot symbol')
      const kind = animationMode as AnimationNode['animationType']
      const node = newNode(kind, { ...common, name } as AnimationNode)
      draft.end()
      return change([...nodes, soundNode(kind === 0 ? { ...node, wayPoints } : node)])
    },
    async getAnimationNodeList(): Promise<AnimationEntry[]> {
      await ready
      const there = await actorsOf(session, nodes)
      const starts = startsOf(nodes, [], 0)
      return nodes.map((node, index) => {
        const { name, animationType, startMode, durationTime } = node
        const isGone = !there.has(objectOf(node))
        return { name, index, animationType, startMode, durationTime, start: starts[index], isGone }
      })
    },
    getAnimationGoInfo: async (index: number): Promise<AnimationNode> => structuredClone(at(index)),
    async modifyAnimationNode(index: number, record: object): Promise<boolean> {
      return change(nodes.with(index, soundNode({ ...at(index), ...record })))
    },
    modifyAnimationNodeName: async (index: number, name: string): Promise<boolean> =>
      change(nodes.with(index, { ...at(index), name })),
    /** Where several have the name, `index` says which one; else the first goes. */
    async deleteAnimationNode(name: string, index?: number): Promise<boolean> {
      await ready
      const place =
        index !== undefined && nodes[index]?.name === name
          ? index
          : nodes.findIndex((node) => node.name === name)
      if (place < 0) throw new DataError('NotFound', `The animation has no node "${name}"`)
      return change(nodes.toSpliced(place, 1))
    },
    /** Up is towards the start. False at the end of the list. */
    async moveAnimationNode(index: number, up: boolean): Promise<boolean> {
      const node = at(index)
      const to = up ? index - 1 : index + 1
      return to in nodes && change(nodes.toSpliced(index, 1).toSpliced(to, 0, node))
    },

    async addAnimationWayPoint(point: ScreenPoint | null, isAdded: boolean): Promise<boolean> {
      await draft.add(isAdded ? point : null)
      return true
    },
    async refreshAnimationWayPoint(): Promise<boolean> {
      await draft.show()
      return true
    },
    async cancelAnimationWayPoint(): Promise<boolean> {
      draft.end()
      return true
    },
    async endAnimationWayPoint(isKept: boolean): Promise<Line> {
      const way = draft.end()
      return isKept ? way : []
    },

    /** Answers the names of the nodes that can't play, because their objects were deleted. */
    async initAnimation(): Promise<string[]> {
      await ready
      const there = await actorsOf(session, nodes)
      return nodes.filter((node) => !there.has(objectOf(node))).map(({ name }) => name)
    },
    async animationPlay(): Promise<boolean> {
      await player.play()
      return true
    },
    async animationPause(): Promise<boolean> {
      player.pause()
      return true
    },
    animationReset: reset,
    animationStop: reset,
    /** The nodes stay until another map is opened. */
    async animationClose(): Promise<boolean> {
      player.reset()
      endLook()
      return true
    },
    getAnimationState: async () => player.state,

    async animationSave(folder: string, name: string): Promise<boolean> {
      const written = nodes
      await files.write(inAccount(`${folder}/${fileNameOf(name)}.json`), animationText(written))
      if (nodes === written) settle()
      return true
    },
    async readAnimationXmlFile(path: string): Promise<boolean> {
      use(nodesFrom(await files.readText(inAccount(path))))
      settle()
      return true
    },
    /** Whether nodes would be lost with another animation in their place. */
    animationIsModified: async () => nodes !== saved && nodes.length > 0,
  }
}
