/*
 * What a press on a friend or group does by default.
 */
import { NavigationService } from '@/utils/navigation/NavigationService'

export const openChat = (targetId: string): void => NavigationService.navigate('Chat', { targetId })
