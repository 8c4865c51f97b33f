/** Chinese names of analyses. */
export const ConstAnalyst = {
  BUFFER_ANALYSIS: '缓冲分析',
  BUFFER_ANALYSIS_2: '缓冲区分析',
  OVERLAY_ANALYSIS: '叠加分析',
  CLIP: '裁剪',
  UNION: '合并',
  ERASE: '擦除',
  INTERSECT: '求交',
  IDENTITY: '同一',
  XOR: '对称差',
  UPDATE: '更新',
} as const
