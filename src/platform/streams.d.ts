/** Safari can't loop over a stream, so the build refuses it: `pipeTo` does the same. */
interface ReadableStream<R> {
  [Symbol.asyncIterator](): never
  values(): undefined
}
