import { builtInLabels } from './labels'

/** The classes that can be looked for in the camera's picture, by the names that settings know. */
export const detectedClasses = [
  ...['人员', '自行车', '车辆', '摩托车', '公交车', '卡车', '交通信号灯', '消防栓', '杯子', '椅子', '鸟'],
  ...['猫', '狗', '盆栽植物', '显示器', '笔记本电脑', '鼠标', '键盘', '手机', '书', '瓶子'],
]

const keys = builtInLabels('CN')

/** The name by which settings know a class of the built-in model. */
export const classKey = (label: number): string => keys[label] ?? ''
