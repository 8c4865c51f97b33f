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
  /** Bytes of the answer so far; the total is missing when the server doesn't say it. */
  onReceived?: (bytes: number, total?: number) => void
  onSent?: (bytes: number, total: number) => void
  /** Sends the cookies that this server has given before and keeps new ones. Servers never see each other's. */
  withSession?: boolean
}

/** The address is the one that answered in the end, after all redirections. */
export type HttpAnswer = Response & { address: string }

/** `unreachable` also means that the server doesn't let a page call it: browsers don't tell the two apart. */
export type HttpErrorCode = 'unreachable' | 'timeout' | 'stopped'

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
}

export const http: Http = {
  async send(address, request = {}) {
    const target = withQuery(address, request.query)
    const patience = new Patience(target, request.timeLimit ?? 30_000, request.signal)
    try {
      const answer = await (request.onSent ? sendWatched : sendPlain)(target, request, patience)
      return answer
    } catch (cause) {
      patience.end()
      throw patience.failure(cause)
    }
  },
}
