import type { Remote } from '@/platform/worker/channel'
import type { EngineServices } from './engineServices'
import { loadOnce } from './loadOnce'
import { startServices } from './startServices'

export type ServiceName = keyof EngineServices

/** A native service as the bridge calls it: every operation answers later. */
export type Native<Name extends ServiceName> = Remote<EngineServices[Name]>

const inUse = new Map<ServiceName, object>()

/** The named service of the engine. It is made when its first operation is called. */
export function native<Name extends ServiceName>(name: Name): Native<Name> {
  const service = inUse.get(name) ?? fromEngine(name)
  inUse.set(name, service)
  return service as Native<Name>
}

/** Puts another service in the engine's place, as tests do. */
export function provide(name: ServiceName, service: object): void {
  inUse.set(name, service)
}

function fromEngine(name: ServiceName): object {
  // The engine's code comes when it is first needed: the first screen doesn't wait for it.
  const made = loadOnce(() => make(name))
  return new Proxy(
    {},
    {
      get:
        (_, operation) =>
        async (...args: unknown[]) => {
          const service = (await made()) as Record<string | symbol, (...args: unknown[]) => unknown>
          return service[operation]!(...args)
        },
    },
  )
}

async function make(name: ServiceName): Promise<object> {
  if (name in startServices) return startServices[name as keyof typeof startServices]()
  const { engineServices } = await import('./engineServices')
  return engineServices[name](native)
}
