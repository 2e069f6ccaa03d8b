/*
 * Checks redaction on structured reports and on plain text: secrets and user names must go, while
 * what helps a diagnosis, such as hosts, error messages and harmless fields, must stay.
 */
import { expect, test } from 'vitest'
import { redactReportFields, redactReportText } from './redactReport.ts'

test('a report loses what is private at any depth', () => {
  const secret = 'hunter2'
  const report = redactReportFields({
    config: {
      installId: secret,
      analyticsUserId: secret,
      dotdDeviceId: secret,
      f1rvAPISecret: secret,
      clearKeys: { [secret]: secret },
      f1tvOverrideHeaders: { all: { cookie: secret } },
      f1tvPlayApiOverrideHeaders: { live: { cookie: secret } },
    },
    feeds: [{ url: `https://cdn.test/${secret}/index.mpd`, drmToken: secret, FirstName: secret }],
  })
  // Searching the serialised report covers keys too, which matters for `clearKeys`, where the
  // secret is also a key.
  expect(JSON.stringify(report)).not.toContain(secret)
  expect(report.feeds).toMatchObject([{ url: 'https://cdn.test/[redacted]' }])
})

test('a failure keeps its text, and absent fields stay absent', () => {
  const error = new TypeError('No answer from https://cdn.test/a.mpd?sig=hunter2 today')
  // Strict equality fails if `absent` remains as a key holding undefined, which `toEqual` would
  // let pass.
  expect(
    redactReportFields({ error, absent: undefined, none: null, subscriptionTokenLifetime: 7 }),
  ).toStrictEqual({
    error: 'TypeError: No answer from https://cdn.test/a.mpd?[redacted] today',
    none: null,
    subscriptionTokenLifetime: 7,
  })
})

test.each(['/home/ann/logs', '/Users/ann/logs', String.raw`C:\Users\Ann de Wit\logs`])(
  'the path %s loses its user',
  (path) => {
    expect(redactReportText(`Can't open ${path}`)).toBe("Can't open ~/logs")
  },
)

test('a long text full of addresses is gone through once', () => {
  const text = 'http://'.repeat(40_000)
  const startedAt = performance.now()
  expect(redactReportText(text)).toBe(text)
  expect(performance.now() - startedAt).toBeLessThan(2000)
})
