import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { heaviestName, nameWeight } from './nameWeight'

/** Asks for a name until there is one that isn't too long. */
export function askName(headerTitle: string, placeholder: string, take: (name: string) => unknown): void {
  NavigationService.navigate('InputPage', {
    headerTitle,
    placeholder,
    type: 'name',
    cb(name: string) {
      if (nameWeight(name) > heaviestName) return Toast.show(words().Friends.EXCEED_NAME_LIMIT)
      take(name)
      NavigationService.goBack('InputPage')
    },
  })
}
