import { chromium } from '../browser/chromium.ts'
import type { UrlPattern } from './urlPattern.ts'
import type { WebRequest } from './WebRequest.ts'

let ruleIds: number[] = []

/**
 * Chromium doesn't hold WebSocket handshakes for us. So the listener is asked once for each pattern,
 * with a sample request, and the headers that it sets become a fixed rule of the helper extension.
 */
export async function updateSocketRules(webRequest: WebRequest): Promise<void> {
  const { helper } = await chromium
  const described = await Promise.all(
    webRequest.socketPatterns().map((pattern) => describeRule(webRequest, pattern)),
  )
  const addRules = described
    .filter(({ action }) => action.requestHeaders.length > 0)
    .map((rule, index) => ({ id: index + 1, ...rule }))
  const removeRuleIds = ruleIds
  ruleIds = addRules.map(({ id }) => id)
  await helper.call('declarativeNetRequest.updateSessionRules', { addRules, removeRuleIds })
}

async function describeRule(webRequest: WebRequest, { scheme, host }: UrlPattern) {
  const url = `${scheme}://${host.replace('*', 'sample')}/`
  const request = { url, method: 'GET', resourceType: 'webSocket' }
  const { requestHeaders = {} } = await webRequest.beforeSendHeaders(request, {})
  const hostTest = host
    .replaceAll('.', '\\.')
    .replace('*\\.', '([^/]*\\.)?')
    .replace(/^\*/, '[^/]*')
  return {
    // A rule for one host holds over a rule for its domain.
    priority: host.startsWith('*') ? 1 : 2,
    condition: { regexFilter: `^${scheme}://${hostTest}[:/]`, resourceTypes: ['websocket'] },
    action: {
      type: 'modifyHeaders',
      requestHeaders: Object.entries(requestHeaders)
        .map(([header, value]) => ({ header, operation: 'set', value: String(value) }))
        .filter(({ value }) => value),
    },
  }
}
