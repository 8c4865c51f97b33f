export { checkIpPort, isLegalURL } from './addresses'
export { checkColor, colorHex, colorRgba, isDarkColor, type Rgb } from './colors'
export { cloneObj, compare, deepClone, getType, swapArray } from './copies'
export {
  type Check,
  getFileNameWithOutExt,
  getLegalName,
  getNameByURL,
  isLegalName,
  isLegalNote,
  proposedName,
} from './names'
export { angleTransfer, ChineseToNumber, NumberWithThousandSep } from './numbers'
export { CheckTel, checkMobile, formatPhone } from './phones'
export { initialOf, pySegSort, sortByPinYin } from './pinyin'
export { xml2js } from './xml2js'
