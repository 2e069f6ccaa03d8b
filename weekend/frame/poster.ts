import type { Router } from 'express'

/** Adds the route of a service's pictures, and returns the function that gives their addresses. */
export function servePosters(origin: string, routes: Router) {
  routes.get('/posters/:colour/:text', ({ params }, response) => {
    const colour = params.colour.replace(/[^\da-f]/gi, '')
    const text = params.text.replace(/[<>&]/g, '')
    response.type('svg').send(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 180">
  <linearGradient id="ground" x2="1" y2="1"><stop stop-color="#10121a"/><stop offset="1" stop-color="#${colour}"/></linearGradient>
  <rect width="320" height="180" fill="url(#ground)"/>
  <path d="M-10 170C90 170 150 150 200 100S290 30 330 30" fill="none" stroke="#fff" stroke-opacity=".12" stroke-width="34"/>
  <text x="160" y="92" dominant-baseline="middle" text-anchor="middle" fill="#fff" font-family="sans-serif" font-size="${text.length > 3 ? 28 : 84}" font-weight="800" font-style="italic">${text}</text>
</svg>`)
  })
  /** The colour is six hexadecimal digits. */
  return (text: string, colour: string) => `${origin}/posters/${colour}/${encodeURIComponent(text)}`
}
