/**
 * What people accept who register with a team's server: what it keeps and who sees it.
 * @type {Record<string, { title: string, language: import('../language.mjs').Language, body: string }>}
 */
export const agreements = {
  'agreement_en.html': {
    title: 'Service Agreement',
    language: 'EN',
    body: `<h1>Service Agreement</h1>
<p>Your team runs this server for itself. Whoever runs it answers for it.</p>
<h2>What it keeps</h2>
<p>Your username, your e-mail address and mobile number if you gave them, a password that nobody can read back, and the data
that you upload. Messages wait here until they are read. Feedback that you send stays here too.</p>
<h2>Who sees it</h2>
<p>What you upload is yours alone until you share it. What you share, everybody can read who reaches this server. Whoever runs
the server can read what lies on it. Colleagues who know your username, address or number can find you.</p>
<h2>When you want it gone</h2>
<p>What you delete is deleted here at once. Ask whoever runs the server to close your account.</p>
<h2>What we ask of you</h2>
<p>Keep your password to yourself, and share only what you may share.</p>`,
  },
  'agreement.html': {
    title: '服务协议',
    language: 'CN',
    body: `<h1>服务协议</h1>
<p>本服务器由您的团队自行运行，由其管理员负责。</p>
<h2>保存的内容</h2>
<p>您的用户名、您填写的邮箱和手机号、任何人都无法还原的密码，以及您上传的数据。消息在被读取之前保存在此。您提交的反馈也保存在此。</p>
<h2>谁能看到</h2>
<p>您上传的数据在共享之前只属于您自己。共享之后，能够访问本服务器的所有人都可以读取。服务器管理员可以读取服务器上的内容。知道您的用户名、邮箱或手机号的同事可以找到您。</p>
<h2>如何删除</h2>
<p>您删除的数据会立即从服务器上删除。如需注销账号，请联系服务器管理员。</p>
<h2>您的责任</h2>
<p>请妥善保管密码，只共享您有权共享的内容。</p>`,
  },
}
