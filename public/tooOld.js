// A browser that is too old may not even find the application's own scripts, and would show that they are on their way for
// ever. So these words stand here, in what every browser reads. Of all that the application needs, browsers have learnt
// AbortSignal.any last.
if (!window.AbortSignal || !('any' in AbortSignal)) {
  var words = [
    [/^zh(-Hans)?(-CN)?$/, '此浏览器版本过旧，无法运行 Quorvi。在 iPhone 或 iPad 上，请将系统更新到 17.4 或更高版本。'],
    [
      /^fr/,
      'Quorvi a besoin d’un navigateur plus récent. Sur un iPhone ou un iPad, mettez le système à jour : il faut au moins la version 17.4.',
    ],
    [
      /^ja/,
      'Quorvi には、より新しいブラウザーが必要です。iPhone や iPad では、システムを 17.4 以降にアップデートしてください。',
    ],
    [
      /^tr/,
      'Quorvi için daha yeni bir tarayıcı gerekiyor. iPhone veya iPad’de sistemi güncelleyin: en az 17.4 sürümü gerekir.',
    ],
    [/^ar/, 'يحتاج Quorvi إلى متصفح أحدث. على iPhone أو iPad، حدّث النظام إلى الإصدار 17.4 أو ما بعده.'],
    [/^/, 'Quorvi needs a newer browser. On an iPhone or iPad, update the system: 17.4 is the oldest that works.'],
  ]
  var text = words.filter(function (entry) {
    return entry[0].test(navigator.language)
  })[0][1]
  document.getElementById('root').innerHTML =
    '<div class="too-old"><img src="/icons/quorvi.svg" alt=""><h1>Quorvi</h1><p dir="auto">' + text + '</p></div>'
}
