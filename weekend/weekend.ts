/*
 * Starts every simulated service of the weekend in one process and returns their addresses with a
 * client to control them. The frame comes first, since the services listen through it and its
 * `stop` ends the run. The services are then started in order of dependency, sharing one stage,
 * one set of tokens and one programme. Their addresses and calls are merged into two flat records,
 * and the calls are served on a control server of their own.
 */
import { resolve } from 'node:path'
import type { Services } from '../shared/services.ts'
import { ACCOUNTS } from './accounts/accounts.ts'
import { startAccounts } from './accounts/startAccounts.ts'
import { Tokens } from './accounts/tokens.ts'
import { startClips } from './clips/clips.ts'
import { startDocuments } from './documents/documents.ts'
import { startEmbeds } from './embeds.ts'
import { type FIAWECOptions, startFIAWECTiming } from './fiawec/fiawec.ts'
import { getSpkiHash } from './frame/certificate.ts'
import { connectControl, type Remote, serveControl } from './frame/control.ts'
import { createFrame, type Frame } from './frame/frame.ts'
import { startIndycar } from './indycar/indycar.ts'
import { startMaker } from './maker/maker.ts'
import { startNascar } from './nascar/nascar.ts'
import { startPoll } from './poll.ts'
import { createProgramme } from './programme.ts'
import { startRadio } from './radio.ts'
import { createStage, getSessionCalls, type SessionOptions } from './session/stage.ts'
import { startStreaming } from './streaming/streaming.ts'
import { importRecording } from './timing/importedRecording.ts'
import { startTiming, type TimingOptions } from './timing/timing.ts'
import { startUnplayed } from './unplayed.ts'
import { startVideo } from './video/video.ts'
import { startVideoPlatform } from './videoPlatform/videoPlatform.ts'

export interface WeekendOptions extends FIAWECOptions, SessionOptions, TimingOptions {
  /** Where secrets and media are kept between runs; ".local/weekend" unless given. */
  readonly directory?: string
  /** The maker's service takes this port when it is free. */
  readonly makerPort?: number
  /** A folder of archive files, which is served as one more recorded session. */
  readonly recording?: string
}

export interface Weekend {
  /** What the application gets as the JSON text of `RV_SERVICES`. */
  readonly services: Services
  /** For NODE_EXTRA_CA_CERTS. The process that started the weekend trusts it already. */
  readonly certificateFile: string
  /** For Chromium's --ignore-certificate-errors-spki-list. */
  readonly certificateSpki: string
  /**
   * The control server's origin. It also answers "/services" with the same record as `services`.
   */
  readonly controlAddress: string
  /**
   * A client connected to `controlAddress`, so its calls take the same way as those of another
   * process.
   */
  readonly control: WeekendControl
  readonly accounts: typeof ACCOUNTS
  /**
   * The frame's own `stop`, which is also what a failed start runs.
   */
  stop(): Promise<void>
}

/**
 * Inferred from what the frame and the services return, so a call added to either record reaches
 * the client's type without being declared here.
 */
export type WeekendControl = Remote<
  Awaited<ReturnType<typeof createFrame>>['calls'] &
    Awaited<ReturnType<typeof startServices>>['calls']
>

/**
 * Resolved from this module's folder, so it doesn't depend on where the process was started.
 */
const DEFAULT_DIRECTORY = resolve(import.meta.dirname, '../.local/weekend')

export async function startWeekend(options: WeekendOptions = {}): Promise<Weekend> {
  const {
    frame,
    calls: frameCalls,
    stop,
  } = await createFrame(options.directory ?? DEFAULT_DIRECTORY)
  // If anything fails to start, the frame is stopped before the error goes on, so that the caller
  // isn't left with a half-started weekend and no `stop` to call.
  try {
    const { services, calls } = await startServices(frame, options)
    const control = await frame.listen('control')
    // Both sets of calls share one flat namespace. If a name is in both, the service's call
    // replaces the frame's.
    serveControl(control, { ...frameCalls, ...calls })
    control.routes.get('/services', (_request, response) => response.json(services))
    return {
      services,
      certificateFile: frame.secrets.certificateFile,
      certificateSpki: getSpkiHash(frame.secrets.certificate),
      controlAddress: control.origin,
      control: connectControl(control.origin),
      accounts: ACCOUNTS,
      stop,
    }
  } catch (error) {
    await stop()
    throw error
  }
}

/** Each service gives its fields of the application's record and its calls for the control client. */
async function startServices(frame: Frame, options: WeekendOptions) {
  // One instance for timing, accounts, video and streaming, so that they work with the same
  // tokens.
  const tokens = new Tokens(frame.secrets)
  // The stage holds the calendar and clock that the services below share, which keeps their
  // sessions in step.
  const stage = createStage(options)
  const { calendar, clock } = stage
  // Read once, before any service starts, because both timing and the maker need it. Without the
  // option it stays undefined.
  const imported = options.recording ? await importRecording(options.recording) : undefined
  const timing = await startTiming(frame, tokens, stage, options, imported)
  const fiawec = await startFIAWECTiming(frame, stage, options)
  const accounts = await startAccounts(frame, tokens)
  // Comes before the racing series, the video platform, streaming and clips, which are all handed
  // a way to get its streams.
  const video = await startVideo(frame, tokens, calendar, clock)
  const programme = createProgramme(calendar)
  // Has to precede the documents, which are given its routes.
  const maker = await startMaker(frame, stage, programme, options.makerPort, imported)
  const { getStream } = video
  // `location` comes from the accounts service, so that one has to be running by now.
  const streaming = await startStreaming(frame, {
    tokens,
    calendar,
    programme,
    getStream,
    location: accounts.location,
  })
  const indycar = await startIndycar(frame, stage, video.calls.getStream)
  const nascar = await startNascar(frame, stage, video.calls.getStream)
  const videoPlatform = await startVideoPlatform(frame, calendar, video.calls.getStream)
  const documents = await startDocuments(frame, programme, maker.routes)
  // Started before the clips because they need its `sportWebsite`.
  const unplayed = await startUnplayed(frame)
  const clips = await startClips(frame, {
    programme,
    sportWebsite: unplayed.sportWebsite,
    videoRoutes: video.routes,
    orderStream: video.calls.getStream,
  })

  const poll = await startPoll(frame, stage)

  // The annotation makes a required address that no service gives a type error. Radio and embeds
  // are started inside the literal because nothing else needs their results. A later spread wins
  // if two services use the same key.
  const services: Services = {
    ...(await startRadio(frame)),
    ...unplayed,
    ...clips,
    ...documents.services,
    ...(await startEmbeds(frame)),
    ...timing.services,
    ...fiawec.services,
    ...indycar.services,
    ...nascar.services,
    ...videoPlatform.services,
    ...accounts.services,
    ...video.services,
    ...maker.services,
    ...poll.services,
    ...streaming.services,
  }
  // Left without an annotation on purpose of its use above: `WeekendControl` takes its type from
  // what is inferred here. Names have to differ between services, as a later one replaces an
  // earlier one.
  const calls = {
    ...getSessionCalls(stage),
    ...documents.calls,
    ...timing.calls,
    ...fiawec.calls,
    ...indycar.calls,
    ...videoPlatform.calls,
    ...accounts.calls,
    ...video.calls,
    ...maker.calls,
    ...poll.calls,
    ...streaming.calls,
  }
  return { services, calls }
}
