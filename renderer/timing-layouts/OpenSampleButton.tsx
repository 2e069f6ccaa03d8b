/*
 * A link button that opens a sample race replay in a new window, asking first when that would end
 * a running live session.
 */
import Button from '@mui/material/Button'
import Tooltip from '@mui/material/Tooltip'
import type { MouseEvent } from 'react'
import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import { useLtEngine } from '../live-timing/hooks/useLtEngine.ts'

const SAMPLE_ROUTE = '/live-timing/replay/2023/2023-04-02_Australian_Grand_Prix/2023-04-02_Race'
const END_LIVE_QUESTION =
  'The sample opens in the live timing window and ends the live timing that runs there. Open it anyway?'

export function OpenSampleButton() {
  const { status } = useLtEngine(F1_SERIES, []).view

  function askWhileLive(event: MouseEvent): void {
    // Asks only in live mode without an error; otherwise the link opens straight away. The button
    // is a real link, so a no has to cancel its default action to keep it from opening.
    if (status?.mode === 'live' && !status.error && !window.confirm(END_LIVE_QUESTION))
      event.preventDefault()
  }

  return (
    <Tooltip
      describeChild
      title="Open live timing replay for a race, so you can see the changes apply as you're changing the layout"
    >
      <Button href={`#${SAMPLE_ROUTE}`} target="_blank" onClick={askWhileLive}>
        Open live timing sample
      </Button>
    </Tooltip>
  )
}
