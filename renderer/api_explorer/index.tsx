/*
 * Mounts a GraphiQL editor in the page's root element and posts each operation it runs as JSON to
 * `/api/graphql`.
 */
import { GraphiQL } from 'graphiql'
import 'graphiql/style.css'
import { createRoot } from 'react-dom/client'
import { invariant } from '../../shared/invariant.ts'

const FIRST_QUERY = `# Ctrl+Enter runs a query.
# The book lists all fields.
{
  version
  players {
    id
    streamData {
      title
    }
  }
  f1LiveTimingState {
    LapCount
    TrackStatus
  }
}
`

async function fetcher(operation: object) {
  const response = await fetch('/api/graphql', {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(operation),
  })
  // The HTTP status isn't looked at, so GraphQL errors in a JSON body reach the editor like any
  // result. A body that isn't JSON rejects here.
  return response.json()
}

const mountNode = document.getElementById('root')
invariant(mountNode, 'mountNode is not found')
createRoot(mountNode).render(
  <GraphiQL fetcher={fetcher} defaultQuery={FIRST_QUERY} isHeadersEditorEnabled={false}>
    <GraphiQL.Logo>Ravelton</GraphiQL.Logo>
  </GraphiQL>,
)
