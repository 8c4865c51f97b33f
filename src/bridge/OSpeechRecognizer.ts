/*
 * Hands `forward` the speech recogniser's operation names, each with an empty list.
 */
import { forward } from './operations'

export const OSpeechRecognizer = forward('OSpeechRecognizer', {
  init: [],
  setParameter: [],
  addListenser: [],
  start: [],
  stop: [],
  removeListener: [],
})
