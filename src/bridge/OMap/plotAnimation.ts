import { EventConst } from '@/engine/codes/EventConst'
import type { PlayState } from '@/engine/plot/animation/Player'
import { forward } from '../operations'
import { subscribe } from '../subscribe'

/** What moves the plot symbols of the open map, one after another, together or at a tap. */
export const plotAnimation = {
  ...forward('OPlot', {
    initAnimation: [],
    readAnimationXmlFile: [],
    animationPlay: [],
    animationPause: [],
    animationReset: [],
    animationStop: [],
    animationOpen: [],
    animationClose: [],
    createAnimationGo: [],
    animationSave: [],
    getGeometryTypeById: [],
    getPlotSymbol: [],
    addAnimationWayPoint: [],
    refreshAnimationWayPoint: [],
    cancelAnimationWayPoint: [],
    endAnimationWayPoint: [],
    getGeoAnimationTypes: [],
    getAnimationNodeList: [],
    deleteAnimationNode: [],
    modifyAnimationNodeName: [],
    moveAnimationNode: [],
    getAnimationGoInfo: [],
    modifyAnimationNode: [],
    getAnimationState: [],
    animationIsModified: [],
  }),
  /** Tells how a play goes on, some ten times a second. */
  onAnimation: (listener: (state: PlayState) => void) => subscribe(EventConst.PLOT_ANIMATION, listener),
}
