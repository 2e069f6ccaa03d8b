import type { Router } from 'express'

export function serveTime(routes: Router) {
  let skewMs = 0

  routes.get(['/api/v1/time.json', '/api/v1/time'], (request, response) => {
    const now = new Date(Date.now() + skewMs)
    response.set({ date: now.toUTCString(), 'cache-control': 'no-store' })
    if (request.path.endsWith('.json')) response.json({ now })
    else response.type('text').send(now.toISOString())
  })

  return {
    /** How far the time service is ahead of this machine. Timing and video keep the machine's time. */
    setTimeSkew(nextSkewMs: number) {
      skewMs = nextSkewMs
    },
  }
}
