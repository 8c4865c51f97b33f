import { isForeign, onlyRefusesPages, ownAddress, wayTo } from './wayTo'

export interface HttpRequest {
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE' | 'HEAD'
  /** Added to the address, each value encoded; undefined ones are left out. */
  query?: Record<string, string | number | boolean | undefined>
  headers?: Record<string, string>
  /** At most one of these four. */
  json?: unknown
  form?: Record<string, string>
  parts?: FormData
  body?: Blob | string
  /** Milliseconds without a sign of life from the server before we give up. */
  timeLimit?: number
  signal?: AbortSignal
  /**
   * Takes what a sound answer holds as it comes, in place of its body. The bytes are good until the promise is fulfilled.
   */
  onContent?: (bytes: Uint8Array) => Promise<void>
  /** Bytes of the answer so far; the total is missing when the server doesn't say it. */
  onReceived?: (bytes: number, total?: number) => void
  onSent?: (bytes: number, total: number) => void
  /** Sends the cookies that this server has given before and keeps new ones. Servers never see each other's. */
  withSession?: boolean
}

/** The address is the one that answered in the end, after all redirections. */
export type HttpAnswer = Response & { address: string }

/**
 * `unlisted`: only the host of the application could call this server for us, and it isn't among those that it may call.
 * Whoever runs the host can name it there.
 */
export type HttpErrorCode = 'unreachable' | 'unlisted' | 'timeout' | 'stopped'

export class HttpError extends Error {
  override name = 'HttpError'
  constructor(
    readonly code: HttpErrorCode,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options)
  }
}

export interface Http {
  /** Every answer of the server counts, so look at its `status`. Without an answer it rejects with an `HttpError`. */
  send(address: string, request?: HttpRequest): Promise<HttpAnswer>
  /** For pictures, and for libraries that make their calls themselves: the address that works from this page. */
  way(address: string): Promise<string>
  /** Ends the session with another server on this device, also when that server can't be reached. */
  forget(address: string): Promise<void>
}

/** Why our host doesn't pass a call on. */
const refusals: Record<string, HttpErrorCode> = {
  unnamed: 'unlisted',
  redirected: 'unlisted',
  unreachable: 'unreachable',
  timeout: 'timeout',
}

export const http: Http = {
  async send(address, request = {}) {
    const { timeLimit = 30_000, signal, onReceived, onSent } = request
    const target = new URL(address, globalThis.location?.href)
    for (const [name, value] of Object.entries(request.query ?? {}))
      if (value !== undefined) target.searchParams.append(name, String(value))

    const failed = (code: HttpErrorCode, options?: ErrorOptions) =>
      new HttpError(code, `${target.host} can't be reached (${code})`, options)

    const way = await wayTo(target, request.withSession ?? false)
    if (typeof way === 'string') throw failed(way)

    const silence = new AbortController()
    let timer: ReturnType<typeof setTimeout> | undefined
    const signOfLife = () => {
      clearTimeout(timer)
      const late = new HttpError('timeout', `${target.host} is silent for ${timeLimit} ms`)
      timer = setTimeout(() => silence.abort(late), timeLimit)
    }
    /** The time limit runs only while we wait for the server, not while the caller is busy with what came. */
    const patiently = async <T>(wait: () => Promise<T>): Promise<T> => {
      signOfLife()
      try {
        return await wait()
      } catch (cause) {
        if (cause instanceof HttpError) throw cause
        if (signal?.aborted)
          throw new HttpError('stopped', `The call to ${target.host} was stopped`, { cause })
        throw failed('unreachable', { cause })
      } finally {
        clearTimeout(timer)
      }
    }

    const call: RequestInit = {
      method: request.method ?? 'GET',
      headers: {
        ...(request.json === undefined ? {} : { 'Content-Type': 'application/json' }),
        ...request.headers,
      },
      body:
        request.json === undefined
          ? (request.parts ?? request.body ?? (request.form && new URLSearchParams(request.form)))
          : JSON.stringify(request.json),
      credentials: request.withSession ? 'include' : 'omit',
      signal: signal ? AbortSignal.any([silence.signal, signal]) : silence.signal,
    }
    const response = await patiently(() =>
      onSent
        ? upload(way, call, (sent, total) => {
            signOfLife()
            onSent(sent, total)
          })
        : fetch(way, call),
    ).catch(async (error: HttpError) => {
      const isRefused =
        error.code === 'unreachable' &&
        way === target &&
        isForeign(target) &&
        (await onlyRefusesPages(target))
      throw isRefused ? failed('unlisted', { cause: error }) : error
    })
    const refusal = way === target ? undefined : refusals[response.headers.get('X-Pass') ?? '']
    if (refusal) throw failed(refusal)

    // Of a packed answer the server tells the packed size; what we count is unpacked.
    const total = Number(response.headers.get('Content-Length')) || undefined
    let received = 0
    if (request.onContent && response.ok && response.body) {
      const source = readerInto(response.body)
      let buffer = new Uint8Array(1_000_000)
      try {
        while (true) {
          const { done, value } = await patiently(() => source.read(buffer))
          if (done || !value) break
          received += value.length
          onReceived?.(received, total && Math.max(total, received))
          await request.onContent(value)
          buffer = new Uint8Array(value.buffer)
        }
      } finally {
        source.cancel().catch(() => {})
      }
    }
    const reader = response.body?.locked ? undefined : response.body?.getReader()
    const body =
      reader &&
      new ReadableStream<Uint8Array<ArrayBuffer>>({
        async pull(controller) {
          const { done, value } = await patiently(() => reader.read())
          if (done) return controller.close()
          received += value.length
          onReceived?.(received, total && Math.max(total, received))
          controller.enqueue(value)
        },
        cancel: (reason) => reader.cancel(reason),
      })
    const { status, statusText, headers, url } = response
    return Object.assign(new Response(body, { status, statusText, headers }), {
      address: url ? ownAddress(url) : target.href,
    })
  },

  async way(address) {
    const way = await wayTo(new URL(address, globalThis.location?.href), false)
    return String(way)
  },

  async forget(address) {
    const target = new URL(address, globalThis.location?.href)
    const way = await wayTo(target, true)
    if (way instanceof URL && way !== target) await fetch(way, { headers: { 'X-Pass': 'forget' } })
  },
}

/**
 * Reads into one buffer that goes to and fro. The parts that browsers make themselves pile up to 200 MB before they are
 * cleared away; where a browser knows nothing else, they come all the same.
 */
function readerInto(content: ReadableStream<Uint8Array<ArrayBuffer>>) {
  type Part = { done: boolean; value?: Uint8Array<ArrayBuffer> }
  const open = () => {
    try {
      return content.getReader({ mode: 'byob' })
    } catch {
      return content.getReader()
    }
  }
  return open() as { read(buffer: Uint8Array<ArrayBuffer>): Promise<Part>; cancel(): Promise<void> }
}

/** Only the older way to call a server tells how much has been sent. */
function upload(
  target: URL,
  { method = 'POST', headers, body, credentials, signal }: RequestInit,
  onSent: (sent: number, total: number) => void,
): Promise<Response> {
  const call = new XMLHttpRequest()
  call.open(method, target)
  call.responseType = 'blob'
  call.withCredentials = credentials === 'include'
  for (const [name, value] of new Headers(headers)) call.setRequestHeader(name, value)
  call.upload.onprogress = ({ loaded, total }) => onSent(loaded, total)
  signal?.addEventListener('abort', () => call.abort())
  return new Promise((resolve, reject) => {
    call.onerror = () => reject(new TypeError('No connection'))
    call.onabort = () => reject(signal?.reason)
    call.onload = () => {
      const lines = call
        .getAllResponseHeaders()
        .trim()
        .split(/[\r\n]+/)
      const pairs = lines.filter(Boolean).map((line) => line.split(/: (.*)/s, 2) as [string, string])
      const isEmpty = [204, 205, 304].includes(call.status)
      resolve(new Response(isEmpty ? null : call.response, { status: call.status, headers: pairs }))
    }
    call.send(body as XMLHttpRequestBodyInit)
  })
}
