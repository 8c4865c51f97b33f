import type { getPublicAssets } from '@/assets'
import type { LanguagePack } from '@/language'

interface Turn {
  icon?: keyof ReturnType<typeof getPublicAssets>['navigation']
  /** As the list of roads tells it, which knows two languages. */
  CN: string
  EN: string
  /** As somebody is told who drives or walks. */
  call?: keyof LanguagePack['Application']
}

/** What to do at the end of a road, by its code. */
export const turns: readonly Turn[] = [
  { icon: 'icon_go_straight', CN: '直行', EN: 'Going straight' },
  { icon: 'icon_front_left_turn', CN: '左前转弯', EN: 'front-left turn', call: 'TURN_HALF_LEFT' },
  { icon: 'icon_front_right_turn', CN: '右前转弯', EN: 'front-right turn', call: 'TURN_HALF_RIGHT' },
  { icon: 'icon_turn_left', CN: '左转弯', EN: 'turn left', call: 'TURN_LEFT' },
  { icon: 'icon_turn_right', CN: '右转弯', EN: 'turn right', call: 'TURN_RIGHT' },
  { icon: 'icon_back_left_turn', CN: '左后转弯', EN: 'back-left turn', call: 'TURN_BACK_LEFT' },
  { icon: 'icon_back_right_turn', CN: '右后转弯', EN: 'back-right turn', call: 'TURN_BACK_RIGHT' },
  { icon: 'icon_U_turn', CN: '调头', EN: 'U-turn', call: 'TURN_ROUND' },
  { CN: '右转弯绕行至左', EN: 'turn right and turn around to the left' },
  { CN: '直角斜边右转弯', EN: 'right angle bevel right turn' },
  { icon: 'icon_enter_roundabout', CN: '进入环岛', EN: 'enter the roundabout' },
  { icon: 'icon_exit_roundabout', CN: '出环岛', EN: 'going out the roundabout' },
  { icon: 'icon_arrive_destination', CN: '到达目的地', EN: 'arrive at the destination', call: 'TURN_ARRIVE' },
  { icon: 'icon_elevator_up', CN: '电梯上行', EN: 'take the elevator up', call: 'LIFT_UP' },
  { icon: 'icon_elevator_down', CN: '电梯下行', EN: 'take the elevator down', call: 'LIFT_DOWN' },
  { icon: 'icon_escalator_up', CN: '扶梯上行', EN: 'take the escalator up', call: 'ESCALATOR_UP' },
  { icon: 'icon_escalator_down', CN: '扶梯下行', EN: 'take the escalator down', call: 'ESCALATOR_DOWN' },
  { icon: 'icon_stairs_up', CN: '楼梯上行', EN: 'take the stairs up', call: 'STAIRS_UP' },
  { icon: 'icon_stairs_down', CN: '楼梯下行', EN: 'take the stairs down', call: 'STAIRS_DOWN' },
  { icon: 'icon_route_point', CN: '到达途径点', EN: 'arrival route point' },
]
