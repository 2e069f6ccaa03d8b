/*
 * Lets staff try a position tag, change the config and inspect compressed values on one page. A
 * single text field feeds both actions: its content is either parsed as JSON and sent as a config
 * change, or decompressed and shown as a tree. Everything but the config change lives in the
 * component's state and is gone when the page is left.
 */
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import TextField from '@mui/material/TextField'
import { useState } from 'react'
import { decompressTimeSeries } from '../../shared/liveTiming/compression.ts'
import { isRecord, parseJson } from '../../shared/records.ts'
import { DriverPositionTag } from '../components/timing/DriverPositionTag.tsx'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { DebugTree } from '../main_window/kit/DebugTree.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'

/** A place for trying components, settings and the feed's compressed values. */
export function DevPage() {
  const { updateConfig } = useConfig()
  const [position, setPosition] = useState(1)
  const [text, setText] = useState('{}')
  const [decoded, setDecoded] = useState<object>()

  function applyConfig(): void {
    const change = parseJson(text)
    // Anything but a record is ignored without a message; the text 5, for example, changes
    // nothing.
    if (isRecord(change)) void updateConfig(change)
  }

  function decode(): void {
    try {
      const value = decompressTimeSeries(text)
      // The tree takes an object, so a bare value is wrapped: 5 becomes `{ value: 5 }`, and null
      // becomes `{ value: null }`.
      setDecoded(typeof value === 'object' && value ? value : { value })
    } catch (error) {
      // The state isn't touched here, so the tree of the last successful decoding stays on the
      // page.
      console.error('[dev] Failed to decode:', error)
    }
  }

  return (
    <PageLayout title="Dev playground">
      <Stack spacing={2} sx={{ p: 2 }}>
        <Stack direction="row" spacing={2} sx={{ alignItems: 'center' }}>
          <DriverPositionTag line={position} tla="TLA" teamName="Test Team" teamColor="#ff0000" />
          <Button onClick={() => setPosition(position - 1)}>Decrement</Button>
          <Button onClick={() => setPosition(position + 1)}>Increment</Button>
        </Stack>
        <TextField
          multiline
          fullWidth
          minRows={8}
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
        <Stack direction="row" spacing={2}>
          <Button variant="contained" onClick={applyConfig}>
            Apply config
          </Button>
          <Button variant="outlined" onClick={decode}>
            Decode compressed patch
          </Button>
        </Stack>
        {decoded && <DebugTree data={decoded} />}
      </Stack>
    </PageLayout>
  )
}
