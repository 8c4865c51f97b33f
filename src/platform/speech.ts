/** Speaks with the browser's own voices. Where there are none, nothing is heard. */
export const speech = {
  /** What is still being said is cut off: it is out of date. `language` as in "fr" or "zh-CN". */
  say(text: string, language: string): void {
    const voices = globalThis.speechSynthesis
    if (!voices) return
    voices.cancel()
    const utterance = new SpeechSynthesisUtterance(text)
    utterance.lang = language
    voices.speak(utterance)
  },
  hush(): void {
    globalThis.speechSynthesis?.cancel()
  },
}
