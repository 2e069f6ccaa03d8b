/**
 * Builds whole HTML documents for the played web sites: a shell takes a title and a body, and a
 * notice puts a heading and one paragraph into that shell. The styles are written into every page,
 * so none has to fetch a stylesheet.
 */
const STYLE = `
  * { box-sizing: border-box }
  body { margin: 0; min-height: 100vh; display: flex; flex-direction: column; font: 15px/1.5 system-ui, sans-serif;
    color: #eceef4; background: radial-gradient(90% 70% at 50% 0, #2c2540, #12131a) }
  nav, body > footer { display: flex; gap: 24px; padding: 10px 24px; color: #9a9fb3; font-size: 13px }
  a { color: #ff8a80 }
  main { width: min(400px, 100% - 32px); margin: auto; padding: 24px 28px; border-radius: 12px;
    background: #1d1f2a; border-top: 3px solid #e8402f }
  h1 { margin: 0 0 8px; font-size: 22px }
  p { margin: 8px 0 }
  label { display: block; margin: 10px 0; font-size: 13px; color: #b9bdcc }
  input, button { width: 100%; padding: 9px 12px; border-radius: 6px; font: 15px system-ui, sans-serif }
  input { margin-top: 4px; border: 1px solid #3b3f52; color: #eceef4; background: #12131a }
  button { margin-top: 8px; border: 0; color: white; background: #d8311f; font-weight: 600; cursor: pointer }
  [role="alert"] { color: #ff8a80 }
  small { color: #9a9fb3 }
  iframe { position: fixed; inset: auto 0 0; width: 100%; height: 72px; border: 0 }
  .skip-link { position: absolute; top: -40px }`

/** A page of one of the web sites that the weekend plays. Title and body are HTML. */
export function webPage(title: string, body: string): string {
  // Both values go in unescaped. Plain text must have characters such as "<" and "&" escaped
  // before it gets here.
  return `<!doctype html>
<html lang="en">
<head><meta charset="utf-8"><title>${title}</title><style>${STYLE}</style></head>
<body>${body}</body>
</html>`
}

/** For addresses that are only ever opened in a browser. */
export function noticePage(title: string, text: string): string {
  // The title is used twice. Tags in it would work in the heading but show up as plain characters
  // in the browser's tab.
  return webPage(title, `<main><h1>${title}</h1><p>${text}</p></main>`)
}
