/*
 * Plays one radio stream in an audio element and shows the station's logo, or a failure with a way
 * to try again. `RadioPlayer` first looks the slug up in the station list; that answer decides
 * whether `Station` appears, while the address played comes from the settings. `Station` owns the
 * audio element and moves between loading, loaded and failed. It shares its audio ref and target
 * latency ref with the shortcuts and the debug readout.
 */
import Button from '@mui/material/Button'
import { styled } from '@mui/material/styles'
import { type RefObject, useEffect, useRef, useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { useParams } from 'react-router'
import useSWR from 'swr'
import { services } from '../../../shared/services.ts'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { LoadingIndicator } from '../../main_window/kit/LoadingIndicator.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useWindowDrag } from '../../main_window/kit/useWindowDrag.ts'
import { usePlayerContextMenu } from '../menu/usePlayerContextMenu.ts'
import { fetchRadioStations, RADIO_TIMEOUT_MS } from './radioStations.ts'
import { useRadioShortcuts } from './useRadioShortcuts.ts'

const INITIAL_TARGET_LATENCY_SECONDS = 20
const READOUT_INTERVAL_MS = 1000 / 15

const Column = styled('div')({
  position: 'relative',
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  justifyContent: 'center',
  height: '100vh',
  overflow: 'hidden',
  userSelect: 'none',
  '& img': { height: '100%', maxWidth: '100%', objectFit: 'contain' },
  '& audio': { position: 'absolute', bottom: 0, width: '100%' },
})

const Readout = styled('pre')(({ theme }) => ({
  position: 'absolute',
  inset: '48px 24px auto',
  zIndex: theme.zIndex.drawer,
  margin: 0,
  padding: theme.spacing(1),
  color: '#fff',
  background: 'rgba(0, 0, 0, 0.5)',
}))

/** An internet radio station with race commentary, in a square window with the station's logo. */
export function RadioPlayer() {
  const { slug = '' } = useParams()
  const { gpRadioStreamUrl } = useConfig().config
  const { handleMouseDown } = useWindowDrag({ ignoreSelector: 'audio, button' })
  // SWR's own repeats are off, so a failed lookup stays on screen until the user tries again.
  const station = useSWR(['radio-station', slug], () => fetchRadioStations(slug), {
    revalidateOnFocus: false,
    revalidateOnReconnect: false,
    shouldRetryOnError: false,
    onError: (error) => console.error("[radio] Couldn't load the station list", error),
  })

  // The order matters. Data comes first, so a station already shown isn't replaced by the
  // indicator during a new lookup. Validation comes before the error, so a retry shows progress
  // instead of the old failure. What is left without an error is a slug that the list lacks. A
  // station with an empty list of streams still counts as found.
  function renderContent() {
    if (station.data) return <Station key={gpRadioStreamUrl} streamUrl={gpRadioStreamUrl} />
    if (station.isValidating) return <LoadingIndicator />
    const title = station.error
      ? "The station list couldn't be loaded"
      : "This station wasn't found"
    return <RadioFailure title={title} onRetry={() => station.mutate()} />
  }
  return <Column onMouseDown={handleMouseDown}>{renderContent()}</Column>
}

function Station({ streamUrl }: { streamUrl: string }) {
  const audioRef = useRef<HTMLAudioElement>(null)
  // A ref, because the keys change it without a need to render; the readout polls it.
  const targetLatency = useRef(INITIAL_TARGET_LATENCY_SECONDS)
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading')
  const [showsReadout, setShowsReadout] = useState(false)

  useRadioShortcuts(audioRef, targetLatency)
  useHotkeys('d', () => setShowsReadout((was) => !was))
  usePlayerContextMenu({
    describe: () => ({}),
    getSinkId: () => audioRef.current?.sinkId,
    setAudioDevice: async (deviceId) => audioRef.current?.setSinkId(deviceId),
  })

  useEffect(() => {
    const audio = audioRef.current
    if (!audio) return
    audio.src = streamUrl
    // An element that is merely removed would go on downloading the endless stream.
    return () => {
      audio.removeAttribute('src')
      // Taking the attribute away doesn't stop the element by itself. `load()` makes it drop the
      // current download.
      audio.load()
    }
  }, [streamUrl])

  // The element itself would wait for a silent host for ever.
  useEffect(() => {
    // The timer runs just while loading. Leaving that state clears it, and a retry, which goes
    // from failed back to loading, starts a full new wait.
    if (state !== 'loading') return
    const timer = setTimeout(setState, RADIO_TIMEOUT_MS, 'failed')
    return () => clearTimeout(timer)
  }, [state])

  // The audio element stays mounted after a failure, so its ref and source are still there to load
  // again, and `autoPlay` applies anew.
  function retry(): void {
    setState('loading')
    audioRef.current?.load()
  }

  const hasFailed = state === 'failed'
  // The end of the stream counts as a failure too, since a live station isn't expected to end.
  const fail = () => setState('failed')
  return (
    <>
      {hasFailed ? (
        <RadioFailure title="This station can't be played" onRetry={retry} />
      ) : (
        <img src={services.gpRadioLogo} alt="Grand Prix Radio" draggable={false} />
      )}
      {/* biome-ignore lint/a11y/useMediaCaption: live radio comes without captions */}
      <audio
        ref={audioRef}
        controls={!hasFailed}
        autoPlay
        onLoadedData={() => setState('loaded')}
        onError={fail}
        onEnded={fail}
      />
      {showsReadout && <DebugReadout audioRef={audioRef} targetLatency={targetLatency} />}
    </>
  )
}

function RadioFailure({ title, onRetry }: { title: string; onRetry: () => void }) {
  return (
    <EmptyState
      title={title}
      containerProps={{ sx: { minHeight: 0, gap: 2, p: 2, '& h4': { fontSize: 22 } } }}
      action={
        <div>
          <Button onClick={onRetry}>Try again</Button>
          <Button onClick={() => window.close()}>Close window</Button>
        </div>
      }
    />
  )
}

function DebugReadout(props: {
  audioRef: RefObject<HTMLAudioElement | null>
  targetLatency: RefObject<number>
}) {
  const { audioRef, targetLatency } = props
  const [text, setText] = useState('')
  // Neither a ref nor the playback position causes a render, so the values are read on a timer.
  useEffect(() => {
    const timer = setInterval(() => {
      if (!audioRef.current) return
      const { currentTime, buffered: ranges, playbackRate } = audioRef.current
      // `end(0)` throws when nothing is buffered, hence the check. With a buffer up to 50 s and a
      // position of 30 s, `liveLatency` is 20; without a buffer it is `undefined`, and
      // `JSON.stringify` leaves the field out.
      const end = ranges.length > 0 ? ranges.end(0) : undefined
      const record = {
        currentTime,
        buffered: end ?? 0,
        liveLatency: end === undefined ? undefined : end - currentTime,
        targetLatency: targetLatency.current,
        playbackRate,
      }
      setText(JSON.stringify(record, null, 2))
    }, READOUT_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [audioRef, targetLatency])
  return <Readout>{text}</Readout>
}
