/** Plays a film that nobody has tapped. iPhones that save their battery refuse that: there it begins with the next tap. */
export function playSilently(film: HTMLVideoElement): void {
  Object.assign(film, { muted: true, playsInline: true })
  film.play().catch(({ name, message }: Error) => {
    if (name !== 'NotAllowedError') return console.warn(`A film doesn't play: ${message}`)
    const again = () => film.isConnected && playSilently(film)
    addEventListener('click', again, { once: true, capture: true })
  })
}
