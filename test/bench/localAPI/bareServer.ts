// The baseline: a process that gets values by path, and answers each request with their JSON text.

import { createServer } from 'node:http'

process.once('message', (values: Record<string, unknown>) => {
  const server = createServer((request, response) => {
    request.resume()
    response.setHeader('content-type', 'application/json; charset=utf-8')
    response.end(JSON.stringify(values[request.url ?? '']))
  })
  server.listen(0, 'localhost', () => process.send?.(server.address()))
})
