/** One kind of object that a crew collects. */
export interface Kind {
  /**
   * Becomes the dataset's name, the layer's caption and the name in the template, so it must be
   * unique within its survey.
   */
  name: string
  /**
   * Chooses the dataset type and is written into the template as it stands.
   */
  type: 'Point' | 'Line' | 'Region'
  /**
   * Used for marker, line and fill of the layer.
   */
  color: string
  /** Of a point. */
  symbol?: number
  /**
   * The keys become the dataset's fields and, in the same order, the entries of the template,
   * where they are also the captions. The template does not carry the types given here.
   */
  fields: Record<string, 'TEXT' | 'INT32' | 'DOUBLE'>
}

/** What is collected in each survey that ships with the application. */
export const surveys: Record<string, readonly Kind[]> = {
  'Street survey': [
    {
      ...{ name: 'Lamps', type: 'Point', color: '#C9922B', symbol: 63 },
      fields: { Number: 'TEXT', Height: 'DOUBLE', Remark: 'TEXT' },
    },
    {
      ...{ name: 'Manholes', type: 'Point', color: '#6B4A2B', symbol: 39 },
      fields: { Number: 'TEXT', Depth: 'DOUBLE', Remark: 'TEXT' },
    },
    {
      ...{ name: 'Hydrants', type: 'Point', color: '#C8371E', symbol: 53 },
      fields: { Number: 'TEXT', Diameter: 'INT32', Remark: 'TEXT' },
    },
    { name: 'Kerbs', type: 'Line', color: '#5B6770', fields: { Material: 'TEXT', Remark: 'TEXT' } },
    { name: 'Damage', type: 'Region', color: '#B7411F', fields: { Kind: 'TEXT', Remark: 'TEXT' } },
  ],
  'Tree survey': [
    {
      ...{ name: 'Trees', type: 'Point', color: '#3E8E63' },
      fields: { Species: 'TEXT', Height: 'DOUBLE', Girth: 'INT32', Remark: 'TEXT' },
    },
    { name: 'Hedges', type: 'Line', color: '#6B7A3A', fields: { Species: 'TEXT', Height: 'DOUBLE' } },
    { name: 'Green areas', type: 'Region', color: '#7DB36B', fields: { Kind: 'TEXT', Remark: 'TEXT' } },
  ],
}
