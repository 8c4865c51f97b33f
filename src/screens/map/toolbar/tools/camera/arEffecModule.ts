import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { FunctionModule } from '../../FunctionModule'
import { openWithCamera } from './openInCamera'

/** Lets it snow in the camera's picture. That needs no sensors. */
export const arEffecModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_AR_EFFECT,
    image: getThemeAssets().ar.functiontoolbar.ar_effect,
    action: () => openWithCamera('ARWeatherView'),
  })
