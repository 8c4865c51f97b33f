/**
 * The colours behind the names of the colour schemes, each name as the engine knows it.
 * A graph gives its parts the colours in turn; a heat map runs from the first (few) to the last (many).
 */
const colours = (list: string) => list.split(' ').map((digits) => `#${digits}`)

/**
 * Every scheme here has eight colours. `colours` splits at single spaces and puts # before each
 * piece: '8c1d40 c2274f' becomes '#8c1d40' and '#c2274f', while a doubled space would add a bare
 * '#'. The keys are what a scheme is looked up by, so their spelling, with prefix, blanks and
 * hyphens, has to stay as it is; CG_Cold and EB_Cold differ by the prefix alone. The lists are
 * plain arrays shared by all who import them: copy one before sorting or reversing it.
 */
export const graphColorSchemes = {
  'CA_Red Rose': colours('8c1d40 c2274f e0566f f08a8e f7b9a9 6f4a6b a98aa8 d9c2d4'),
  CB_Childish: colours('ff6b6b ffd93d 6bcb77 4d96ff ff9f45 b983ff f473b9 3ec5c9'),
  'CC_Blue-Yellow': colours('08306b 2171b5 6baed6 c6dbef fff3b0 ffd95a f5b301 b97f00'),
  CD_Concise: colours('4e79a7 f28e2b e15759 76b7b2 59a14f edc948 b07aa1 9c755f'),
  CE_Reposeful: colours('5b8e7d 8cb369 f4e285 f4a259 bc4b51 8fa9b5 c6d8d3 6c7a89'),
  CF_Home: colours('a0522d d2875a ecc8a0 7d8f69 b6c199 5d737e c05746 f1e3c6'),
  CG_Cold: colours('053061 2166ac 4393c3 92c5de 1b7f8c 5ab4ac a6dcd5 6a6fb5'),
  CH_Naive: colours('f9c6d0 f7e3a1 bfe3c6 b4d8f0 d6c5ea fbcfa4 a8dcd9 e8b7d4'),
  DA_Limber: colours('00a6a6 efca08 f49f0a f08700 bbdef0 3d7ea6 8fd694 d1495b'),
  DB_Field: colours('386641 6a994e a7c957 e9d985 bc6c25 dda15e 7f5539 84a98c'),
  DC_Dressy: colours('5f0f40 9a031e fb8b24 e36414 0f4c5c 7b2d8b e0a458 419d78'),
  DD_Set: colours('e41a1c 377eb8 4daf4a 984ea3 ff7f00 d9c400 a65628 f781bf'),
  DE_Shock: colours('ff0054 ffbd00 00c2d1 390099 9e0059 7ae582 ff5400 0077ff'),
  DF_Summer: colours('00b4d8 90e0ef ffe066 ff9f1c ff6392 70c1b3 247ba0 f25f5c'),
  DG_Common: colours('1f77b4 ff7f0e 2ca02c d62728 9467bd 8c564b e377c2 7f7f7f'),
  'DH_Red-Blue': colours('67001f b2182b d6604d f4a582 92c5de 4393c3 2166ac 053061'),
  EA_Orange: colours('7f2704 a63603 d94801 f16913 fd8d3c fdae6b fdd0a2 feedde'),
  EB_Cold: colours('3b4cc0 5977e3 7b9ff9 9ebeff 80cdc1 35978f 01665e 8c96c6'),
  EC_Distinct: colours('1b9e77 d95f02 7570b3 e7298a 66a61e e6ab02 a6761d 666666'),
  ED_Pastal: colours('fbb4ae b3cde3 ccebc5 decbe4 fed9a6 ffffcc e5d8bd fddaec'),
  EE_Grass: colours('00441b 1b7837 41ab5d 74c476 a1d99b c7e9c0 d9ef8b 8c8b3a'),
  EF_Blind: colours('0072b2 e69f00 009e73 cc79a7 56b4e9 d55e00 f0e442 000000'),
  EG_Passion: colours('6a040f 9d0208 d00000 dc2f02 e85d04 f48c06 faa307 ffba08'),
  EH_Amazing: colours('7400b8 6930c3 5390d9 48bfe3 56cfe1 64dfdf 80ffdb f72585'),
  HA_Calm: colours('264653 2a9d8f 8ab17d e9c46a f4a261 e76f51 577590 b7c9c3'),
  HB_Distance: colours('22223b 4a4e69 7b7f9e 9a8c98 c9ada7 f2e9e4 6d8ea0 a5c0cc'),
  HC_Exotic: colours('9b2226 ca6702 ee9b00 e9d8a6 94d2bd 0a9396 005f73 7b2d5b'),
  HD_Luck: colours('c1121f e63946 f4a300 ffd166 06a77d 2b9348 80b918 780000'),
  HE_Moist: colours('014f86 2a6f97 468faf 61a5c2 89c2d9 52b69a 99d98c d9ed92'),
  HF_Warm: colours('9d4400 cc5803 e2711d ff9505 ffb627 ffc971 d1495b a23b4a'),
}

/**
 * The order within a list carries meaning here, as it is the ramp from few to many. Lightness
 * doesn't tell the direction: ZA_Insights goes from dark to light, ZC_Garden from light to dark,
 * so reversing a list would turn the reading of a map around. Most schemes have six colours, but
 * BA_Rainbow and BB_LightRainbow have seven, so take the count from the list's length.
 */
export const aggregationColorSchemes = {
  ZA_Insights: colours('2c105c 711f81 b63679 ee605e fdae78 fcfdbf'),
  ZB_Sunrise: colours('1d2671 6a3093 c33764 f2704e fbb040 fff3a3'),
  ZC_Garden: colours('f7fcb9 c2e699 78c679 31a354 006837 6a1b6e'),
  ZD_Classic: colours('0000ff 00bfff 00ff80 ffff00 ff8000 ff0000'),
  ZE_Warm: colours('ffffcc ffeda0 feb24c fd8d3c f03b20 bd0026'),
  ZF_Dreamlike: colours('3a1c71 7b4397 b565c9 e58fd0 a0c8f5 e0fbff'),
  BA_Rainbow: colours('6a00ff 0070ff 00c9a7 8fd400 ffd000 ff7a00 ff0000'),
  BB_LightRainbow: colours('b9a3f5 9cc9f7 a0e8d5 d2f2a0 fff2a0 ffcf9c ffa3a3'),
  BC_Lemon: colours('fffde0 fff7a8 ffee58 f9d71c d4b000 9a7d00'),
  BD_Scarlet: colours('fff0ec fcc0b0 fb8a72 f2523c cc1f1a 7f0a0a'),
  BE_Sea: colours('e8f8fb b0e3ee 66c5dc 2a9dc4 136a9c 073b66'),
  BF_Orange: colours('fff3e2 ffd9a8 ffb765 ff9026 d9660a 8a3c00'),
  BG_Green: colours('effaec c4e8bd 88cf87 43ac5c 147a3c 034a20'),
  BH_Purple: colours('f6f0fb d9c6ee b593dc 8f5fc7 6731a3 3c0f6b'),
}
