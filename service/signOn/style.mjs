/**
 * How the sign-on pages look: like a page of the application, also on a small phone. The application says in the address that
 * it has the title of the page above it.
 * @param {import('node:http').IncomingMessage} request
 */
export function styleOf(request) {
  const hasTitle = new URL(request.url ?? '', 'http://localhost').searchParams.get('title') === 'above'
  return hasTitle ? `${style}h1 { display: none; }` : style
}

const style = `
:root { color-scheme: light; accent-color: #2461c2; }
* { box-sizing: border-box; }
body { margin: 0 auto; max-width: 26rem; padding: 1.25rem 1.25rem 3rem; overflow-wrap: anywhere; background: #fff;
  color: #181818; font: 1rem/1.45 -apple-system, 'Segoe UI', Roboto, 'Noto Sans', Helvetica, Arial, sans-serif; }
h2 { margin: 1.4rem 0 .3rem; font-size: 1.0625rem; }
p { margin: .4rem 0; }
h1 { margin: .25rem 0 1.25rem; font-size: 1.375rem; font-weight: 600; }
label { display: block; margin: 1rem 0 .3rem; font-weight: 500; }
label small, .hint { color: #5c5c62; font-size: .875rem; font-weight: 400; }
.hint { margin: .3rem 0 0; }
input { width: 100%; min-height: 3rem; border: 1px solid #a0a0a0; border-radius: .5rem; padding: 0 .8rem; background: #fff;
  color: inherit; font: inherit; }
input:focus-visible, a:focus-visible { outline: 3px solid #2461c2; outline-offset: 1px; }
input[aria-invalid] { border: 2px solid #b3261e; }
input[type=submit] { margin-top: 1.5rem; border: 0; border-radius: 1.5rem; background: #2461c2; color: #fff;
  font-weight: 600; cursor: pointer; }
input[type=submit]:active { opacity: .8; }
a { color: #2461c2; }
.alert, .done { margin: 0 0 1rem; border-radius: .5rem; padding: .8rem 1rem; }
.alert { background: #fbeae9; color: #8c1d18; }
.done { background: #e6f4ea; color: #14532d; }
.below { margin: 1.25rem 0 0; }
`
