import type { getPublicAssets } from '@/assets'
import type { LanguagePack } from '@/language'

interface Turn {
  icon?: keyof ReturnType<typeof getPublicAssets>['navigation']
  /** As the list of roads tells it. To go straight and to arrive are told there without it. */
  told?: keyof LanguagePack['Directions']
  /** As somebody is told who drives or walks. */
  call?: keyof LanguagePack['Application']
}

/** What to do at the end of a road, by its code. */
export const turns: readonly Turn[] = [
  { icon: 'icon_go_straight' },
  { icon: 'icon_front_left_turn', told: 'HALF_LEFT', call: 'TURN_HALF_LEFT' },
  { icon: 'icon_front_right_turn', told: 'HALF_RIGHT', call: 'TURN_HALF_RIGHT' },
  { icon: 'icon_turn_left', told: 'LEFT', call: 'TURN_LEFT' },
  { icon: 'icon_turn_right', told: 'RIGHT', call: 'TURN_RIGHT' },
  { icon: 'icon_back_left_turn', told: 'BACK_LEFT', call: 'TURN_BACK_LEFT' },
  { icon: 'icon_back_right_turn', told: 'BACK_RIGHT', call: 'TURN_BACK_RIGHT' },
  { icon: 'icon_U_turn', told: 'ROUND', call: 'TURN_ROUND' },
  { told: 'RIGHT_THEN_LEFT' },
  { told: 'SLIP_ROAD_RIGHT' },
  { icon: 'icon_enter_roundabout', told: 'ENTER_ROUNDABOUT' },
  { icon: 'icon_exit_roundabout', told: 'LEAVE_ROUNDABOUT' },
  { icon: 'icon_arrive_destination', call: 'TURN_ARRIVE' },
  { icon: 'icon_elevator_up', told: 'LIFT_UP', call: 'LIFT_UP' },
  { icon: 'icon_elevator_down', told: 'LIFT_DOWN', call: 'LIFT_DOWN' },
  { icon: 'icon_escalator_up', told: 'ESCALATOR_UP', call: 'ESCALATOR_UP' },
  { icon: 'icon_escalator_down', told: 'ESCALATOR_DOWN', call: 'ESCALATOR_DOWN' },
  { icon: 'icon_stairs_up', told: 'STAIRS_UP', call: 'STAIRS_UP' },
  { icon: 'icon_stairs_down', told: 'STAIRS_DOWN', call: 'STAIRS_DOWN' },
  { icon: 'icon_route_point', told: 'ROUTE_POINT' },
]
