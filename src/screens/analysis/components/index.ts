/** What the forms of analyses are made of. */
export { PopModalList } from '@/older/screens/analysis/PopModalList'
export { PopSwitchList } from '@/older/screens/analysis/PopSwitchList'
export { SampleModeView } from '../../registration/SampleModeView'
export { AnalystBar } from './AnalystBar'
export { AnalystItem } from './AnalystItem'
export { AnalystListItem } from './AnalystListItem'
