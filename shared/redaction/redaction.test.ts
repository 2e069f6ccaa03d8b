import { expect, test } from 'vitest'
import { redactLogText } from './redactLogText.ts'
import { redactObject, redactValue } from './redactValue.ts'

const JWT = 'eyJhbGciOiJSUzI1.eyJzdWIiOiIxMjM0.c2lnbmF0dXJl'

test.each([
  ['a=1&AuthToken=abc&b=2', 'a=1&AuthToken=[redacted]&b=2'],
  ["{ accept: 'application/json;pk=BC-a_1' }", "{ accept: 'application/json;pk=[redacted]' }"],
  ['Bearer  abcdefgh, Basic short', 'Bearer [redacted], Basic short'],
  [`got ${JWT}.`, 'got [redacted JWT].'],
  ['{"password":"hunter2","id":7}', '{"password":"[redacted]","id":7}'],
  ['a=1&refresh_token=abc', 'a=1&refresh_token=[redacted]'],
  ['secret = abc, next', 'secret = [redacted], next'],
  [
    "{ f1rvAPISecret: 'abc', f1tvMediaAPIKey: 'def' }",
    "{ f1rvAPISecret: '[redacted]', f1tvMediaAPIKey: '[redacted]' }",
  ],
  [String.raw`{"password":"two words, \"and\" more","a":1}`, '{"password":"[redacted]","a":1}'],
  [
    String.raw`"{\"password\":\"a b\",\"a\":1}"`,
    String.raw`"{\"password\":\"[redacted]\",\"a\":1}"`,
  ],
  ["Map { 'customdata' => 'abc' }", "Map { 'customdata' => '[redacted]' }"],
  [
    'ascendontoken: abc\nentitlementtoken: def',
    'ascendontoken: [redacted]\nentitlementtoken: [redacted]',
  ],
  ['%7B%22sessionToken%22%3A%22abc%22%7D', '%7B%22sessionToken%22%3A%22[redacted]%22%7D'],
  ['next=%2Fplay%3FauthToken%3Dabc%26b%3D2', 'next=%2Fplay%3FauthToken%3D[redacted]%26b%3D2'],
  [`%22${JWT}%22`, '%22[redacted JWT]%22'],
  [
    'https://a.akamaized.net/v2/abc/pa_x%2-y/a.mpd',
    'https://a.akamaized.net/v2/[redacted]/pa_[redacted]/a.mpd',
  ],
  ['https://api.example/v2/drivers', 'https://api.example/v2/drivers'],
  [String.raw`C:\Users\ann\log /Users/bo/log /home/cy/log`, '~/log ~/log ~/log'],
  [String.raw`'C:\Users\Bob Smith\log' '"C:\\Users\\Di O'Shea\\log"'`, `'~/log' '"~/log"'`],
  ['[secret-storage] no secret store was found', '[secret-storage] no secret store was found'],
])('the log text %s', (text, expected) => {
  expect(redactLogText(text)).toBe(expected)
  expect(redactLogText(expected)).toBe(expected)
})

test('a long text that only looks like a token is gone through once', () => {
  const text = 'eyJa-'.repeat(40_000)
  const startedAt = performance.now()
  expect(redactLogText(text)).toBe(text)
  expect(performance.now() - startedAt).toBeLessThan(2000)
})

test.each<[unknown, unknown]>([
  ['/a?x=1&paramsToken=abc&y=2', '/a?x=1&paramsToken=[redacted token]'],
  ['/a?x=1&authToken=abc&y=2', '/a?x=1&authToken=[redacted token]&y=2'],
  [
    'https://a.akamaized.net/v2/abc/pa_def/a.mpd?hdnea=ghi&authToken=jkl',
    'https://a.akamaized.net/v2/[redacted playback token]/pa_[redacted_playback_token]/a.mpd?hdnea=[redacted playback token]&authToken=[redacted token]',
  ],
  ['/a?entitlementToken=abc&y=2', '/a?entitlementToken=[redacted token]&y=2'],
  [
    'login-session=%7B%22subscriptionToken%22%3A%22abc%22%7D',
    'login-session=%7B%22subscriptionToken%22%3A%22[redacted token]%22%7D',
  ],
  ['Refused: {"sessionToken":"a b"', 'Refused: {"sessionToken":"[redacted token]"'],
  [{ AscendonToken: 'abc' }, { AscendonToken: 'REDACTED TOKEN/ID' }],
  [JWT, 'REDACTED JWT TOKEN'],
  ['/home/cy/log', '~/log'],
  ['{ "password": "kept", "id": 7 }', '{"password":"kept","id":"REDACTED TOKEN/ID"}'],
  ['{ no JSON', '{ no JSON'],
  [
    [null, undefined, 0, () => {}, new Date(0)],
    ['null', 'undefined', 0, '[redacted function]', '1970-01-01T00:00:00.000Z'],
  ],
])('the value %j', (value, expected) => {
  expect(redactValue(value)).toEqual(expected)
})

test('fields are replaced by their key at every depth', () => {
  expect(
    redactObject({
      f1rvAPISecret: null,
      f1tvMediaAPIKey: 'abc',
      users: [{ Email: null, subscriptionToken: 'abc', headers: { entitlementtoken: 'def' } }],
    }),
  ).toEqual({
    f1rvAPISecret: 'null',
    f1tvMediaAPIKey: 'REDACTED API SECRET',
    users: [
      {
        Email: 'REDACTED PERSONAL DATA',
        subscriptionToken: 'REDACTED TOKEN/ID',
        headers: { entitlementtoken: 'REDACTED TOKEN/ID' },
      },
    ],
  })
})

test.each([
  "WebSocket connection to 'wss://a.example/graphql?header=eyJ0ZXJjZXM%3D&payload=e30%3D' failed",
  '{ APPSYNC_APIKEY: "0ZXJjZXM" }',
])("neither family lets IndyCar's key through in %s", (text) => {
  expect([redactLogText(text), redactValue(text)].join()).not.toContain('0ZXJjZXM')
})
