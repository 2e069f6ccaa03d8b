// What is injected into outside sign-in pages. These are settings, so that the remote
// configuration can follow a change of those pages' markup without a new release.

export const IDENTITY_LOGIN_CSS = `
.skip-link, a[href="#main-content"], nav, .login-card header, .login-card footer, footer {
  display: none !important;
}`

export const CONSENT_REJECT_SCRIPT = `(() => {
  const timer = setInterval(() => {
    const button = document.querySelector('button[title="Essential only cookies"]')
    if (!button) return
    clearInterval(timer)
    button.click()
  }, 250)
  setTimeout(() => clearInterval(timer), 15000)
})()`

export const VIDEO_PLATFORM_LOGIN_CSS = 'nav, header { display: none !important; }'

export const VIDEO_PLATFORM_LOGIN_SCRIPT = `(() => {
  for (const element of [document.querySelector('nav'), document.querySelector('header')]) {
    if (element) element.style.display = 'none'
  }
  const grid = document.querySelector('form')?.closest('[class*="grid" i]')
  if (grid) Object.assign(grid.style, { minHeight: '500px', height: 'auto' })
})()`
