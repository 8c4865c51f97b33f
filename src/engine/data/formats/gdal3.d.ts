declare module 'gdal3.js/build/package/gdal3WebAssembly.js' {
  /** Starts the compiled library. Answers the module of its functions, memory and files. */
  export default function start(settings: object): Promise<import('./libraryModule').LibraryModule>
}
