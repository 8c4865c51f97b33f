import { useState } from 'react'
import type { Person } from '@/conversation'

/** People who are ticked, in the order of the taps. */
export function useChosen() {
  const [chosen, setChosen] = useState<readonly Person[]>([])
  const isChosen = (id: string) => chosen.some((person) => person.id === id)
  const toggle = ({ id, name }: Person) =>
    setChosen(isChosen(id) ? chosen.filter((person) => person.id !== id) : [...chosen, { id, name }])
  return { chosen, isChosen, toggle }
}
