import { notAvailable, type Unbuilt } from '../registry'

type LaterService = { [operation: string]: Unbuilt }

/** Services of areas that aren't built yet. Every operation rejects with its name. */
export const { OMapSuspension } = new Proxy({} as { [service: string]: LaterService }, {
  get: (_, service) => laterService(String(service)),
})

function laterService(service: string): LaterService {
  return new Proxy({} as LaterService, {
    get: (_, operation) => () => Promise.reject(notAvailable(`${service}.${String(operation)}`)),
  })
}
