/**
 * Why there is no result, for whoever wanted it.
 * @typedef {Record<'NoValues' | 'TooManyValues' | 'NotPositive' | 'NoRegions' | 'Unplaced' | 'NoRoom' | 'TooDetailed' | 'tooLong' | 'notShared' | 'other', string>} Words
 * @type {Record<import('../language.mjs').Language, Words>}
 */
export const words = {
  EN: {
    NoValues: 'There are no points with values within these bounds.',
    TooManyValues: 'That would be too many cells. Please choose a greater mesh size or a smaller radius.',
    NotPositive: 'Logarithmic intervals need values above 0.',
    NoRegions: 'No regions around these points are shared together with them.',
    Unplaced: 'This dataset doesn’t say where on the earth it lies.',
    NoRoom:
      'There is no room left for you on the server. Delete something you keep there, or ask whoever runs it.',
    TooDetailed: 'The regions are too detailed. Please share them with fewer vertices.',
    tooLong: 'This takes too long. Please choose a greater mesh size, a smaller radius or narrower bounds.',
    notShared: 'This dataset is no longer shared. Please choose another one.',
    other: 'The server couldn’t finish this analysis.',
  },
  CN: {
    NoValues: '该范围内没有带数值的点。',
    TooManyValues: '网格单元过多，请增大网格大小或减小半径。',
    NotPositive: '对数分段要求数值大于 0。',
    NoRegions: '这些点所在的共享数据中没有包含它们的面。',
    Unplaced: '该数据集没有说明其坐标系，无法定位。',
    NoRoom: '服务器上已没有您的可用空间。请删除一些存放在那里的内容，或联系服务器管理员。',
    TooDetailed: '面的顶点过多，请共享顶点较少的面。',
    tooLong: '分析耗时过长，请增大网格大小、减小半径或缩小分析范围。',
    notShared: '该数据集已不再共享，请选择其他数据集。',
    other: '服务器未能完成此分析。',
  },
  TR: {
    NoValues: 'Bu sınırlar içinde değeri olan nokta yok.',
    TooManyValues:
      'Hücre sayısı çok fazla. Lütfen daha büyük bir ızgara boyutu veya daha küçük bir yarıçap seçin.',
    NotPositive: 'Logaritmik aralıklar için değerler 0’dan büyük olmalıdır.',
    NoRegions: 'Bu noktalarla birlikte, onları içeren bir poligon paylaşılmamış.',
    Unplaced: 'Bu veri kümesinin yeryüzündeki konumu belirtilmemiş.',
    NoRoom:
      'Sunucuda size ayrılan yer doldu. Orada sakladıklarınızdan bir şeyler silin ya da sunucu yöneticisine başvurun.',
    TooDetailed: 'Poligonlar çok ayrıntılı. Lütfen daha az köşe noktası olan poligonlar paylaşın.',
    tooLong:
      'Bu çok uzun sürüyor. Lütfen daha büyük bir ızgara boyutu, daha küçük bir yarıçap veya daha dar sınırlar seçin.',
    notShared: 'Bu veri kümesi artık paylaşılmıyor. Lütfen başka bir tane seçin.',
    other: 'Sunucu bu analizi tamamlayamadı.',
  },
  JA: {
    NoValues: 'この範囲には値を持つポイントがありません。',
    TooManyValues: 'メッシュの数が多すぎます。メッシュサイズを大きくするか、半径を小さくしてください。',
    NotPositive: '対数間隔には 0 より大きい値が必要です。',
    NoRegions: 'これらのポイントを含むポリゴンが一緒に共有されていません。',
    Unplaced: 'このデータセットには位置を示す座標系がありません。',
    NoRoom: 'サーバーに空き容量がありません。サーバーに保存したものを削除するか、管理者にご相談ください。',
    TooDetailed: 'ポリゴンの頂点が多すぎます。頂点を減らしたポリゴンを共有してください。',
    tooLong:
      '時間がかかりすぎています。メッシュサイズを大きくするか、半径または解析範囲を小さくしてください。',
    notShared: 'このデータセットは共有が終了しました。別のものを選択してください。',
    other: 'サーバーはこの解析を完了できませんでした。',
  },
  FR: {
    NoValues: 'Aucun point avec une valeur ne se trouve dans cette emprise.',
    TooManyValues: 'Il y a trop de mailles. Choisissez des mailles plus grandes ou un rayon plus petit.',
    NotPositive: 'Les classes logarithmiques exigent des valeurs supérieures à 0.',
    NoRegions: 'Aucun polygone contenant ces points n’est partagé avec eux.',
    Unplaced: 'Ce jeu de données n’indique pas où il se situe sur la Terre.',
    NoRoom:
      'Il n’y a plus de place pour vous sur le serveur. Supprimez-y quelque chose, ou adressez-vous à son responsable.',
    TooDetailed: 'Les polygones sont trop détaillés. Partagez-les avec moins de sommets.',
    tooLong:
      'L’analyse dure trop longtemps. Choisissez des mailles plus grandes, un rayon plus petit ou une emprise réduite.',
    notShared: 'Ce jeu de données n’est plus partagé. Choisissez-en un autre.',
    other: 'Le serveur n’a pas pu terminer cette analyse.',
  },
  AR: {
    NoValues: 'لا توجد نقاط ذات قيم ضمن هذا الامتداد.',
    TooManyValues: 'عدد الخلايا كبير جدًا. يرجى اختيار حجم خلية أكبر أو نصف قطر أصغر.',
    NotPositive: 'تتطلب الفواصل اللوغاريتمية قيمًا أكبر من 0.',
    NoRegions: 'لا توجد مضلعات تحتوي على هذه النقاط مشتركة معها.',
    Unplaced: 'لا تحدد مجموعة البيانات هذه موقعها على الأرض.',
    NoRoom: 'لم تعد لديك مساحة على الخادم. احذف بعض ما تحتفظ به هناك، أو تواصل مع المسؤول عن الخادم.',
    TooDetailed: 'المضلعات مفصّلة أكثر من اللازم. يرجى مشاركة مضلعات بعدد أقل من الرؤوس.',
    tooLong: 'يستغرق هذا وقتًا طويلًا. يرجى اختيار حجم خلية أكبر أو نصف قطر أصغر أو امتداد أضيق.',
    notShared: 'لم تعد مجموعة البيانات هذه مشتركة. يرجى اختيار غيرها.',
    other: 'تعذر على الخادم إكمال هذا التحليل.',
  },
}
