declare module '@litertjs/core/wasm/*.js' {
  /** Starts the runtime that runs models. */
  const start: (module: object) => Promise<unknown>
  export default start
}
