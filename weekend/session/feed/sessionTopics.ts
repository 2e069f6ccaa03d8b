/*
 * Covers what concerns the session as a whole, in two independent ways. `SessionTopics` opens its
 * topics and then turns plan events into messages, keeping current values in topics of their own
 * and a dated history in `SessionData`. `writeHeartbeatsAndWeather` needs no events: it steps
 * through the session time and sets the feed's clock itself. Times are kept in session
 * milliseconds, and payloads that show a wall time are functions that receive the conversion
 * `wallTsAt`.
 */
import { FEED_LEAD_MS, MINUTE_MS, type Session } from '../calendar.ts'
import type { Driver } from '../drivers.ts'
import type { Notice, Plan, PlanEvent, SessionStatus, TrackStatus } from '../plan.ts'
import type { Standings } from '../standings.ts'
import { wholeClockText } from '../texts.ts'
import { bareTimeText, type Dating, type FeedWriter, type Fields, utcText } from './messages.ts'

const HEARTBEAT_MS = 15_000

/**
 * The `Record` type demands a code for each `TrackStatus`, so adding a status without one fails to
 * compile.
 */
const TRACK_STATUS_CODES: Readonly<Record<TrackStatus, string>> = {
  AllClear: '1',
  Yellow: '2',
  SCDeployed: '4',
  Red: '5',
  VSCDeployed: '6',
  VSCEnding: '7',
}

/** Writes the topics about the session as a whole: schedule, statuses, clock, race control, radio. */
export class SessionTopics {
  readonly #feed: FeedWriter
  readonly #standings: Standings
  readonly #session: Session
  /**
   * The lap that was seen last. Starting from 0 makes the first lap of a race count as a change.
   */
  #lap = 0

  constructor(feed: FeedWriter, standings: Standings, session: Session) {
    this.#feed = feed
    this.#standings = standings
    this.#session = session

    feed.open('SessionInfo', describeSession(session))
    feed.open('ArchiveStatus', { Status: 'Generating' })
    feed.open('AudioStreams', { Streams: [] })
    feed.open('ContentStreams', { Streams: [] })
    feed.open('RaceControlMessages', { Messages: [] })
    // Must come before the two calls below, which already append to `StatusSeries`.
    feed.open('SessionData', { Series: [], StatusSeries: [] })
    this.#writeStatus('Inactive')
    this.#writeTrackStatus('AllClear')
  }

  /** The standings have taken `event` already. */
  write(event: PlanEvent): void {
    const { atMs } = event
    switch (event.type) {
      case 'status':
        this.#writeStatus(event.status)
        break
      case 'trackStatus':
        this.#writeTrackStatus(event.status)
        break
      case 'clock':
        // The remaining time belongs to the moment `atMs`; `Extrapolating` tells receivers whether
        // to count down from there themselves.
        this.#feed.send('ExtrapolatedClock', (wallTsAt) => ({
          Utc: utcText(wallTsAt(atMs)),
          Remaining: wholeClockText(event.remainingMs),
          Extrapolating: event.isRunning,
        }))
        break
      case 'part':
        this.#appendDated('SessionData', 'Series', { QualifyingPart: event.part })
        break
      case 'notice':
        this.#writeNotice(event.notice, event.aboutMs)
        break
      case 'radio':
        this.#appendDated('TeamRadio', 'Captures', {
          RacingNumber: event.driver.number,
          Path: radioClipPath(event.driver, atMs),
        })
    }

    const { isRace, lap } = this.#standings
    // Compares with the lap of the standings, so a lap gets one entry however many cars complete
    // it.
    if (isRace && lap !== this.#lap) this.#appendDated('SessionData', 'Series', { Lap: lap })
    this.#lap = lap
  }

  #writeStatus(status: SessionStatus): void {
    this.#feed.send('SessionStatus', { Status: status })
    this.#appendDated('SessionData', 'StatusSeries', { SessionStatus: status })
    // The state of the archive stands in two topics, both opened as "Generating", so both must be
    // completed.
    if (status !== 'Ends') return
    this.#feed.update('ArchiveStatus', { Status: 'Complete' })
    this.#feed.update('SessionInfo', { ArchiveStatus: { Status: 'Complete' } })
  }

  #writeTrackStatus(status: TrackStatus): void {
    this.#feed.send('TrackStatus', { Status: TRACK_STATUS_CODES[status], Message: status })
    this.#appendDated('SessionData', 'StatusSeries', { TrackStatus: status })
  }

  #writeNotice(notice: Notice, aboutMs: number | undefined): void {
    // Read now rather than inside the function below, which would see whatever time the feed has
    // when it is called.
    const { nowMs } = this.#feed
    // `false` outside a race, which adds no field when spread.
    const lap = this.#standings.isRace && { Lap: this.#standings.lap }
    // The text of a message gives the local time at the circuit, while its `Utc` field stays
    // without the offset.
    const localTime = (wallTs: number) => wholeClockText(wallTs + this.#session.meeting.gmtOffsetMs)
    // Later spreads win: the extended `Message` must follow `notice` to replace the plain one. The
    // test is against undefined because 0 is a valid session time.
    this.#feed.append('RaceControlMessages', 'Messages', (wallTsAt) => ({
      Utc: bareTimeText(wallTsAt(nowMs)),
      ...lap,
      ...notice,
      ...(aboutMs !== undefined && {
        Message: `${notice.Message} ${localTime(wallTsAt(aboutMs))}`,
      }),
    }))
  }

  /**
   * The time is that of the feed at the call, put in front of the given fields.
   */
  #appendDated(topic: 'SessionData' | 'TeamRadio', list: string, fields: Fields): void {
    const { nowMs } = this.#feed
    this.#feed.append(topic, list, (wallTsAt) => ({ Utc: utcText(wallTsAt(nowMs)), ...fields }))
  }
}

/** Writes what comes by the clock, whatever happens on the track. */
export function writeHeartbeatsAndWeather(feed: FeedWriter, { endMs }: Plan): void {
  // Starts before session time 0, so `atMs` is negative at first. A beat that falls exactly on
  // `endMs` is still sent.
  for (let atMs = -FEED_LEAD_MS; atMs <= endMs; atMs += HEARTBEAT_MS) {
    const utcOf = (wallTsAt: Dating) => utcText(wallTsAt(atMs))
    // Has to precede the sends, which take their time from the feed. After the loop the feed's
    // clock stands at the last beat.
    feed.nowMs = atMs
    feed.send('Heartbeat', (wallTsAt) => ({ Utc: utcOf(wallTsAt), _kf: true }))
    // One beat in four passes. This relies on `FEED_LEAD_MS` being a multiple of the heartbeat;
    // otherwise no beat would meet a full minute. Before the start the remainder is -0, which
    // `!==` treats as equal to 0.
    if (atMs % MINUTE_MS !== 0) continue

    const Weather = weatherAt(atMs / MINUTE_MS)
    feed.send('WeatherData', { ...Weather, _kf: true })
    feed.append('WeatherDataSeries', 'Series', (wallTsAt) => ({
      Timestamp: utcOf(wallTsAt),
      Weather,
    }))
  }
}

/** Below the session's folder in the archive. */
export function radioClipPath(driver: Driver, atMs: number): string {
  // Counts from the start of the feed instead of the session, so a clip from before session time 0
  // gets no minus sign.
  return `TeamRadio/${driver.tla}_${driver.number}_${atMs + FEED_LEAD_MS}.wav`
}

/** The value of `SessionInfo` while the session runs. */
function describeSession({ meeting, ...session }: Session): Fields {
  // The dates are shifted to local time: with an offset of two hours, a start at 13:00 UTC is
  // given as 15:00.
  const { country, circuit, gmtOffsetMs } = meeting
  return {
    Meeting: {
      Key: meeting.key,
      Name: meeting.name,
      OfficialName: meeting.officialName,
      Location: meeting.location,
      Number: meeting.number,
      Country: { Key: country.key, Code: country.code, Name: country.name },
      Circuit: { Key: circuit.key, ShortName: circuit.shortName },
    },
    ArchiveStatus: { Status: 'Generating' },
    Key: session.key,
    Type: session.type,
    Name: session.name,
    StartDate: bareTimeText(session.startTs + gmtOffsetMs),
    EndDate: bareTimeText(session.endTs + gmtOffsetMs),
    GmtOffset: wholeClockText(gmtOffsetMs),
    Path: session.path,
  }
}

/** A dry afternoon with passing clouds. */
function weatherAt(minute: number): Fields {
  // Swings between -1 and 1 once per period. It depends on the minute alone, so the same minute
  // gives the same weather each time.
  const wave = (periodMinutes: number) => Math.sin((2 * Math.PI * minute) / periodMinutes)
  // The amplitudes set the ranges: air 21.5 ± 1.4, wind speed 2.4 ± 1.4 and so above zero. The
  // long wave has opposite signs in temperature and humidity, so the air dries as it warms.
  // Pressure sinks by 0.4 an hour.
  return {
    AirTemp: (21.5 + 1.2 * wave(300) + 0.2 * wave(17)).toFixed(1),
    Humidity: (54 - 4 * wave(300) + wave(13)).toFixed(1),
    Pressure: (1004.2 - minute / 150).toFixed(1),
    Rainfall: '0',
    TrackTemp: (35 + 3 * wave(260) + 1.1 * wave(17)).toFixed(1),
    WindDirection: String(Math.round(230 + 25 * wave(11))),
    WindSpeed: (2.4 + 0.9 * wave(7) + 0.5 * wave(29)).toFixed(1),
  }
}
