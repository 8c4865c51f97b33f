/** What the lists of layers are made of. */

export { LayerManagerItem as LayerManager_item } from '@/components/List/LayerManagerItem'
export { SceneLayerMenu as Layer3DManager_tolbar } from '../../scene/layers/SceneLayerMenu'
export { LayerManager_tab } from './LayerManager_tab'
export { LayerManager_tolbar } from './LayerManager_tolbar'
export { ModifiedDialog, type ModifiedDialogHandle } from './ModifiedDialog'
