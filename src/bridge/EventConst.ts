export { EventConst, type EventName } from '@/engine/codes/EventConst'
