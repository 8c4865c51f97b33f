import { isDark, look } from '@/components/look'

const own = { ground: '#1d5bb8', edge: '#1d5bb8', ink: '#ffffff', quiet: '#dbe7fb' }
const others = isDark
  ? { ground: '#48484b', edge: '#6a6a6e', ink: '#ffffff', quiet: '#d4d4d4' }
  : { ground: '#ffffff', edge: '#c3c9d2', ink: '#111111', quiet: look.quiet }

/** What messages are painted with: strong enough for sun and rain. */
export const bubble = (isOwn: boolean) => (isOwn ? own : others)
