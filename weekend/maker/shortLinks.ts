import type { Frame } from '../frame/frame.ts'
import { noticePage } from '../frame/webPage.ts'

/** "/go/" and a rest leads into the application; every other link to the same path of the web site. */
export async function startShortLinks(frame: Frame) {
  const website = await frame.listen('makerWebsite')
  website.routes.get('/{*path}', (_request, response) => {
    response.send(noticePage('Ravelton', "Online, this link opens a page of Ravelton's web site."))
  })

  const links = await frame.listen('shortLinks')
  const getDestination = (url: string) =>
    url.startsWith('/go/') ? url.replace('/go/', 'ravelton://') : website.origin + url

  links.routes.get('/*path', (request, response) => response.redirect(getDestination(request.url)))
  // One answer serves a page's OPTIONS request and the browser's preflight before it.
  links.routes.options('/*path', (request, response) => {
    response
      .set('access-control-allow-origin', '*')
      .set('access-control-allow-methods', 'GET, OPTIONS')
      .set('access-control-allow-headers', '*')
      .json({ destination: getDestination(request.url) })
  })

  return { makerWebsite: website.origin, makerShortLinks: links.origin }
}
