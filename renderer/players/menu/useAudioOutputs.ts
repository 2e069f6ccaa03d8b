/*
 * Keeps a list of the audio output devices in state and rereads it whenever the browser reports a
 * device change.
 */
import { useEffect, useState } from 'react'

/** The system's sound outputs, as they are plugged in and out. */
export function useAudioOutputs(): readonly MediaDeviceInfo[] {
  const [outputs, setOutputs] = useState<readonly MediaDeviceInfo[]>([])

  useEffect(() => {
    const { mediaDevices } = navigator
    function read(): void {
      // After a failure the previous list stays in place.
      mediaDevices.enumerateDevices().then(
        (devices) => setOutputs(devices.filter(({ kind }) => kind === 'audiooutput')),
        (error) => console.warn('[player] could not list the sound outputs:', error),
      )
    }
    // The event fires only on later changes, so the first list has to be asked for here.
    read()
    mediaDevices.addEventListener('devicechange', read)
    return () => mediaDevices.removeEventListener('devicechange', read)
  }, [])

  return outputs
}
