/*
 * Tests certificate blocking from the parsing of configured keys, through the check of one chain
 * and the filter of Node's trusted roots, to the verify procedures of Electron sessions. The
 * certificates are generated as root, intermediate and leaf, so a test can block any link by its
 * key. The built-in and protected key lists are replaced by two shared maps, which tests fill and
 * `beforeEach` empties. The last test drives the real settings store and the fake Electron
 * together.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { app, session } from '../../test/support/fakeElectron.ts'
import { type Certificate, makeCertificate } from '../../weekend/frame/certificate.ts'
import { setOTAConfig, updateConfig } from '../config/store.ts'
import { onNodeTlsBlocklistChange, startTlsBlocklist } from './blocklistState.ts'
import { createCaStoreFilter } from './caStoreFilter.ts'
import { registerCertificateBlocklist } from './certificateBlocklist.ts'
import { checkChain, createTlsBlocklist } from './chainCheck.ts'
import { describeDroppedSpkis, parseConfiguredSpkis } from './configuredSpkis.ts'
import { spkiSha256 } from './spki.ts'

/**
 * Vitest lifts `vi.mock` above the imports, so the maps that its factories use must be hoisted
 * too.
 */
const { builtIn, protectedRoots } = vi.hoisted(() => ({
  builtIn: new Map<string, string>(),
  protectedRoots: new Map<string, string>(),
}))
vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
vi.mock('./knownKeys.ts', () => ({
  BUILTIN_BLOCKED_SPKI_SHA256: builtIn,
  PROTECTED_ROOT_SPKI_SHA256: protectedRoots,
}))

const API_HOST = 'api.ravelton.example'
const root = makeCertificate({ commonName: 'Root', isAuthority: true })
const intermediate = makeCertificate({ commonName: 'Issuing', isAuthority: true, issuer: root })
const leafFor = (...hosts: string[]) => makeCertificate({ hosts, issuer: intermediate })
const makerLeaf = leafFor('ravelton.example', '*.Ravelton.example')
const otherLeaf = leafFor('video.example')
const keyOf = ({ cert }: Certificate) => spkiSha256(cert)

beforeEach(() => {
  builtIn.clear()
  protectedRoots.clear()
})

test('the layers are united, without what is malformed, built in or over the limit', () => {
  // The padding makes duplicates: index 0 and index 240 (`f0`) both end up as 63 times `f` and a
  // `0`. The same holds for 1 to 15 and 241 to 255, so 301 keys give 285 distinct ones.
  const keys = Array.from({ length: 301 }, (_, index) => index.toString(16).padStart(64, 'f'))
  const distinct = [...new Set(keys.map((key) => key.toUpperCase()))]
  builtIn.set(distinct[0] ?? '', 'Compromised')
  const malformed = ['a'.repeat(63), 'a'.repeat(65), 'g'.repeat(64), 7]

  // The undefined layer counts as nothing and the bare string as one invalid entry, which with the
  // four malformed ones makes 5. The last layer repeats the first in upper case, so its keys must
  // merge instead of counting again.
  const parsed = parseConfiguredSpkis([
    keys,
    undefined,
    'a'.repeat(64),
    [...malformed, ...distinct],
  ])

  // Of the 285 distinct keys one is built in and 256 fit the limit, which leaves 28. The message
  // therefore speaks of 33 ignored entries.
  const overCap = distinct.length - 257
  expect(parsed).toEqual({ spkis: distinct.slice(1, 257), invalid: 5, overCap })
  expect(describeDroppedSpkis(parsed)).toBe(
    `[tls] Ignored ${5 + overCap} tlsBlockedSpkiSha256 entries (5 not a 64-character hex SHA-256, ${overCap} over the limit of 256)`,
  )
})

describe('a chain with a configured intermediate', () => {
  // Created while the tests are collected, before any of them fills `builtIn`. The built-in test
  // below thus also shows that the map is consulted at the time of the check.
  const blocklist = createTlsBlocklist([keyOf(intermediate)], [API_HOST])
  const check = (leaf: Certificate, hostname: string) =>
    checkChain([leaf.cert, 'no certificate', intermediate.cert, root.cert], blocklist, hostname)

  // An exemption needs both an exempt host and a leaf whose names all belong to the maker. The
  // host is compared without regard to case, outer spaces or a final dot. `notravelton.example`
  // merely ends in the same letters, so it counts as foreign.
  test.each<[name: string, leaf: Certificate, hostname: string, outcome: string]>([
    ['another host', otherLeaf, 'video.example', 'blocked'],
    ["the maker's API", makerLeaf, ' API.ravelton.example.', 'exempted'],
    ["the maker's other hosts", makerLeaf, 'www.ravelton.example', 'blocked'],
    [
      'an API leaf with a foreign name',
      leafFor(API_HOST, 'notravelton.example'),
      API_HOST,
      'blocked',
    ],
    ['an API leaf with an address', leafFor(API_HOST, '192.0.2.7'), API_HOST, 'blocked'],
    ['an API leaf without names', leafFor(), API_HOST, 'blocked'],
  ])('of %s', (_name, leaf, hostname, outcome) => {
    const spki = keyOf(intermediate)
    expect(check(leaf, hostname)).toEqual({
      [outcome]: { spki, name: `key ${spki.slice(0, 16)}…`, builtin: false },
    })
  })

  // This chain holds two blocked keys, the configured intermediate and the built-in root. The
  // built-in one has to win, since the configured one alone would be exempted for this host.
  test("is blocked even for the maker's API when its root is built in", () => {
    builtIn.set(keyOf(root), 'Compromised')
    expect(check(makerLeaf, API_HOST)).toEqual({
      blocked: { spki: keyOf(root), name: 'Compromised', builtin: true },
    })
  })
})

test('blocked roots leave the trusted list and come back, and a protected one stays', () => {
  const [compromised, kept] = [makeCertificate(), makeCertificate()]
  const trusted = [root.cert, 'no certificate', compromised.cert, kept.cert]
  const replace = vi.fn()
  const filter = createCaStoreFilter('test', { read: () => trusted, replace })
  protectedRoots.set(keyOf(kept), 'Public')

  // A protected root can't be removed by configuration, so this call leaves the list alone and
  // adds no `replace` call.
  expect(filter.apply([keyOf(kept)])).toEqual([])
  builtIn.set(keyOf(compromised), 'Compromised')
  expect(filter.apply([keyOf(root)])).toEqual([keyOf(root), keyOf(compromised)].sort())
  // The leaf's key matches no root, so the removed set stays the same and the list isn't replaced
  // again. The empty call after it brings back `root` in its old place, while the built-in key
  // stays out.
  filter.apply([keyOf(otherLeaf), keyOf(root)])
  filter.apply([])

  expect(replace.mock.calls).toEqual([
    [['no certificate', kept.cert]],
    [[root.cert, 'no certificate', kept.cert]],
  ])
})

// Both a session that exists at registration and one created later are checked, by the procedure
// each was last given.
test('every session follows the settings, and has no procedure while no key is blocked', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  onTestFinished(() => warn.mockRestore())
  const toldEngine = vi.fn()
  onTestFinished(startTlsBlocklist())
  onTestFinished(onNodeTlsBlocklistChange(toldEngine))
  const uninstall = registerCertificateBlocklist()
  const partition = session.fromPartition('later')
  app.emit('session-created', partition)
  const procedures = () =>
    [session.defaultSession, partition].map(
      (one) => one.setCertificateVerifyProc.mock.lastCall?.[0],
    )

  /** The server sends no root; only the chain that the shell has built ends in one. */
  function verdicts(hostname: string, { cert }: Certificate): number[] {
    // A root is its own issuer, so this object refers to itself. Following the issuers has to stop
    // there instead of going round.
    const selfSigned: Record<string, unknown> = { data: root.cert }
    selfSigned.issuerCert = selfSigned
    const request = {
      hostname,
      certificate: { data: cert, issuerCert: { data: intermediate.cert } },
      validatedCertificate: { data: cert, issuerCert: selfSigned },
    } as unknown as Electron.Request
    const answers: number[] = []
    for (const verify of procedures()) verify?.(request, (verdict) => answers.push(verdict))
    return answers
  }
  expect(procedures()).toEqual([null, null])

  protectedRoots.set(keyOf(root), 'Public')
  // A protected root is kept in Node's list but still blocked in sessions. Node's extra keys
  // therefore stay empty, and `toldEngine` isn't called.
  await setOTAConfig({ default_config: { tlsBlockedSpkiSha256: [keyOf(root)] } })
  const unrelated = 'ab'.repeat(32)
  await updateConfig({ tlsBlockedSpkiSha256: [unrelated] })
  // The root is already blocked by the other layer, so the union doesn't change and no listener is
  // told. That is why `toldEngine` has one call in all.
  await updateConfig({ tlsBlockedSpkiSha256: [unrelated, keyOf(root)] })

  // -2 refuses the certificate and -3 leaves the verdict to Chromium. Two sessions answer per
  // host, yet each host is logged once.
  expect(verdicts('video.example', otherLeaf)).toEqual([-2, -2])
  expect(verdicts(API_HOST, makerLeaf)).toEqual([-3, -3])
  expect(toldEngine.mock.calls).toEqual([[[unrelated.toUpperCase()]]])
  expect(warn.mock.calls.flat()).toEqual([
    expect.stringContaining('Kept Public'),
    expect.stringContaining('Blocked the certificate for video.example: its chain has key '),
    expect.stringContaining(`Not blocking ${API_HOST}`),
  ])

  uninstall()
  expect(procedures()).toEqual([null, null])
  expect(app.listenerCount('session-created')).toBe(0)
})
