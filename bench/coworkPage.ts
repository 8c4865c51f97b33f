import { OMap } from '../src/bridge/EngineBridge'
import './viewPage'

const members = Array.from({ length: 50 }, (_, each) => `member ${each}`)
/** Each one walks in circles of their own over the middle of the map. */
const placeOf = (member: number, step: number) =>
  [
    0.35 + (member % 10) / 50 + Math.sin(step / 30) / 50,
    0.4 + Math.floor(member / 10) / 50 + Math.cos(step / 20 + member) / 50,
  ] as const

let step = 0
let timer: ReturnType<typeof setInterval> | undefined

async function move(member: number): Promise<void> {
  const [longitude, latitude] = placeOf(member, step)
  const id = members[member]!
  await OMap.addLocationCallout(longitude, latitude, id, id)
  await OMap.addUserTrack(longitude, latitude, id)
}

const cowork = {
  /** Everybody has walked for so many steps already and goes on, each every three seconds. */
  async start(steps: number) {
    for (step = 0; step < steps; step++) for (const member of members.keys()) void move(member)
    await move(0)
    let turn = 0
    timer = setInterval(() => {
      if (++turn % members.length === 0) step++
      void move(turn % members.length)
    }, 3000 / members.length)
    await new Promise((drawn) => setTimeout(drawn, 1000))
  },
  async stop() {
    clearInterval(timer)
    await OMap.clearUserTrack()
    await new Promise((drawn) => setTimeout(drawn, 1000))
  },
}
export type CoworkPage = typeof cowork
Object.assign(window, { cowork })
