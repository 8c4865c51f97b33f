/** What the lists of layers are made of. */

export { LayerAttributeTab } from '@/older/screens/layers/LayerAttributeTab'
export { LayerManager_item } from '@/older/screens/layers/LayerManager_item'
export { LayerManager_tab } from '@/older/screens/layers/LayerManager_tab'
export { ModifiedDialog, type ModifiedDialogHandle } from '@/older/screens/layers/ModifiedDialog'
export { SceneLayerMenu as Layer3DManager_tolbar } from '../../scene/layers/SceneLayerMenu'
export { LayerManager_tolbar } from './LayerManager_tolbar'
export { mscaleData } from './layerMenus'
