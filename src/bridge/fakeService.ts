import { provide, type ServiceName } from './registry'

type Answers = Record<string, (...args: never[]) => unknown>

/** Stands in for a native service in tests and answers the list of its calls: name and arguments. */
export function fakeService(service: ServiceName, answers: Answers = {}): unknown[][] {
  const calls: unknown[][] = []
  const fake = new Proxy(answers, {
    get:
      (_, operation: string) =>
      async (...args: never[]) => {
        calls.push([operation, ...args])
        return answers[operation]?.(...args)
      },
  })
  provide(service, fake)
  return calls
}
