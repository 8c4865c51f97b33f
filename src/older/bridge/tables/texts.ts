import type { ClassTable } from '../makeClasses'

/** Texts on the map, each made of parts. */
export const texts = {
  TextPart: {
    operations: {
      createObj: { free: true, makes: 'TextPart', answers: '*' },
      createObjWithPoint2D: { free: true, takes: ['', '_OVPoint2DId'], makes: 'TextPart', answers: '*' },
      getAnchorPoint: { makes: 'Point2D', answers: '*' },
      dispose: {},
      getRotation: { answers: '*' },
      getText: { answers: '*' },
      getX: { answers: '*' },
      getY: { answers: '*' },
      setAnchorPoint: { takes: ['_OVPoint2DId'] },
      setRotation: {},
      setText: {},
    },
  },
  GeoText: {
    operations: {
      createObj: { free: true, makes: 'GeoText', answers: '*' },
      createObjWithTextPart: { free: true, takes: ['_OVTextPartId'], makes: 'GeoText', answers: '*' },
      dispose: {},
      addPart: {},
      getPart: { makes: 'TextPart', answers: '*' },
      getPartCount: { answers: '*' },
      getText: { answers: '*' },
      getTextStyle: { makes: 'TextStyle', answers: '*' },
      insertPart: { takes: ['', '_OVPoint2DId'] },
      isEmpty: { answers: '*' },
      removePart: {},
      setPart: { takes: ['', '_OVPoint2DId'] },
      setTextStyle: { takes: ['_OVTextStyleId'] },
    },
  },
} as const satisfies Record<string, ClassTable>
