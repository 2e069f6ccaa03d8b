/*
 * Sends the main process a complete record of what this player shows, once after mounting and
 * again after a change, and renders nothing.
 */
import { useEffect } from 'react'
import type { F1TVAdditionalStream } from '../../shared/f1tv/contentModel.ts'
import type { PlayerData } from '../../shared/players/playerData.ts'
import { getObcDriverInfo } from '../../shared/players/streamData.ts'

interface PlayerDataReporterProps {
  contentId: string
  stream: F1TVAdditionalStream
  playerData: PlayerData
  meetingKey: string
  sessionKey: string
  manifestV2: boolean
}

/** Keeps the main process's record of this player up to date. */
export function PlayerDataReporter(props: PlayerDataReporterProps) {
  const { contentId, stream, playerData, meetingKey, sessionKey, manifestV2 } = props

  // Dependencies are compared by identity, so an equal but newly created `stream` or `playerData`
  // sends the record again.
  useEffect(() => {
    const { title, channelId, type } = stream
    window.f1rv.layouts.setData({
      playerData,
      streamData: { manifestV2, title, channelId, type, contentId, meetingKey, sessionKey },
      driverData: getObcDriverInfo(stream),
    })
  }, [contentId, stream, playerData, meetingKey, sessionKey, manifestV2])

  return null
}
