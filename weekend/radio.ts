/*
 * Serves a small radio station whose sound is computed while it plays. The station list names the
 * stream directly, whereas the returned stream address reaches it through a redirect. Each request
 * for the stream gets a header, a burst of sound and then one more second of sound every second
 * until the connection closes.
 */
import type { Frame } from './frame/frame.ts'

const STATION_SLUG = 'grand-prix-radio'

const SAMPLE_RATE = 44_100
/**
 * Must match the 16-bit samples of `makeSecond`, since the header is derived from it.
 */
const BYTES_PER_SAMPLE = 2
/** A new listener gets this much at once, as from a real station's server. */
const BURST_SECONDS = 6

const LOGO = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
  <rect width="100" height="100" fill="#16213e"/>
  <g fill="none" stroke="#ff8a00" stroke-width="3" stroke-linecap="round">
    <path d="M41 27a12 12 0 0 0 0 18M59 27a12 12 0 0 1 0 18M34 20a22 22 0 0 0 0 32M66 20a22 22 0 0 1 0 32"/>
  </g>
  <circle cx="50" cy="36" r="4.5" fill="#ff8a00"/>
  <text x="50" y="72" text-anchor="middle" font-family="sans-serif" font-size="13" font-weight="bold" fill="#fff">GP Radio</text>
</svg>`

/** An internet radio station: its station list, its logo and an endless stream of chimes. */
export async function startRadio(frame: Frame) {
  const { origin, routes } = await frame.listen('radio', { cors: true })
  const streams = [{ type: 'audio/wav', url: `${origin}/live.wav` }]

  routes.get('/stations', (_request, response) => {
    response.json({ data: [{ attributes: { slug: STATION_SLUG, streams } }] })
  })
  routes.get('/logo.svg', (_request, response) => response.type('svg').send(LOGO))
  routes.get('/redirect', (_request, response) => response.redirect('/live.wav'))
  routes.get('/live.wav', (_request, response) => {
    // Counted per listener, so everyone starts with the first chime.
    let second = 0
    const sendSecond = () => response.write(makeSecond(second++))
    response.type('wav').write(makeEndlessWaveHeader())
    // The timer goes on with the same counter, so second 6 follows the burst without a gap or a
    // repeat.
    while (second < BURST_SECONDS) sendSecond()
    const timer = setInterval(sendSecond, 1000)
    // Without this the timer would go on making sound for a listener who has left.
    response.on('close', () => clearInterval(timer))
  })

  return {
    gpRadioStationList: `${origin}/stations`,
    gpRadioLogo: `${origin}/logo.svg`,
    gpRadioStreamUrl: `${origin}/redirect`,
  }
}

/** Mono PCM. The largest possible lengths say that the end isn't known. */
function makeEndlessWaveHeader(): Buffer {
  // The filling matters: the two length fields, at bytes 4 and 40, aren't written below and so
  // keep their largest value.
  const header = Buffer.alloc(44, 0xff)
  header.write('RIFF', 0)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  // Format 1 is uncompressed PCM; the 1 after it is the number of channels.
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(SAMPLE_RATE, 24)
  // Bytes per second: 44,100 * 2 = 88,200, just what `makeSecond` returns.
  header.writeUInt32LE(SAMPLE_RATE * BYTES_PER_SAMPLE, 28)
  header.writeUInt16LE(BYTES_PER_SAMPLE, 32)
  header.writeUInt16LE(8 * BYTES_PER_SAMPLE, 34)
  header.write('data', 36)
  return header
}

function makeSecond(second: number): Buffer {
  // Four rising notes of 330, 440, 550 and 660 Hz, then from the start again.
  const hertz = 330 + 110 * (second % 4)
  const samples = Int16Array.from({ length: SAMPLE_RATE }, (_, index) => {
    const time = index / SAMPLE_RATE
    // The chime fades to about a four-hundredth by the end of its second, so the next one starts
    // without an audible break.
    return 3000 * Math.sin(2 * Math.PI * hertz * time) * Math.exp(-6 * time)
  })
  return Buffer.from(samples.buffer)
}
