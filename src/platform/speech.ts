/** Speaks with the browser's own voices. Where there are none, nothing is heard. */
export const speech = {
  /** iPhones stay silent until something was said in a tap itself: call it in the one after which something will be. */
  unlock(): void {
    globalThis.speechSynthesis?.speak(new SpeechSynthesisUtterance(''))
  },
  /** In the language of the page. What is still being said is cut off: it is out of date. */
  say(text: string): void {
    const voices = globalThis.speechSynthesis
    if (!voices) return
    voices.cancel()
    const utterance = new SpeechSynthesisUtterance(text)
    utterance.lang = document.documentElement.lang
    voices.speak(utterance)
  },
  hush(): void {
    globalThis.speechSynthesis?.cancel()
  },
}
