/*
 * Provides the gate's two sliders, both built on `GateSlider` with a range from 0 to 1. The
 * threshold slider hides its own rail and lies on a bar that shows the live correlation peak.
 * Meter records go straight from the subscription into the bar's style, while slider values take
 * the usual way through props and callbacks.
 */
import Box from '@mui/material/Box'
import Slider, { type SliderProps } from '@mui/material/Slider'
import { styled, useTheme } from '@mui/material/styles'
import { useEffect, useRef } from 'react'
import { clamp } from '../../../shared/numbers.ts'
import { RADIO_GATE_SLIDER_CLASS } from '../shortcuts/controlTargets.ts'
import { RADIO_GATE_SLIDER_METER_HZ } from './radioGateProtocol.ts'
import type { ChannelPanner } from './useChannelPanner.ts'

interface GateSliderProps {
  /** From 0 to 1. */
  value: number
  onChange: (value: number) => void
  onChangeCommitted: (value: number) => void
}

/**
 * Clipping reveals the fill without resizing it, so its colour edge stays under the slider's
 * thumb. The 50 ms transition spans the gap between records at 20 a second.
 */
const MeterBar = styled('div')(({ theme }) => ({
  position: 'absolute',
  insetInline: 0,
  height: 8,
  borderRadius: 4,
  overflow: 'hidden',
  backgroundColor: theme.palette.action.disabledBackground,
  '& > div': { height: '100%', clipPath: clipAt(0), transition: 'clip-path 50ms linear' },
}))

export function formatPercent(fraction: number): string {
  // Rounding also hides floating-point error: 0.29 * 100 is slightly below 29.
  return `${Math.round(fraction * 100)}%`
}

/** The slider lies on the gate's meter, which turns green where speech would open the gate. */
export function RadioGateThresholdSlider({
  watchMeter,
  ...slider
}: GateSliderProps & { watchMeter: ChannelPanner['watchRadioGateMeter'] }) {
  const { warning, success } = useTheme().palette
  const fillRef = useRef<HTMLDivElement>(null)
  useEffect(
    () =>
      watchMeter(RADIO_GATE_SLIDER_METER_HZ, (meter) => {
        // Writing to the element avoids a render per record. Later renders leave the clip alone,
        // since the `style` prop names only the background. Without a meter the bar empties.
        fillRef.current?.style.setProperty('clip-path', clipAt(meter?.rhoPeak ?? 0))
      }),
    [watchMeter],
  )

  const edge = formatPercent(slider.value)
  // Two stops at the same position make a hard edge instead of a blend.
  const background = `linear-gradient(to right, ${warning.main} ${edge}, ${success.main} ${edge})`
  return (
    <Box sx={{ position: 'relative', display: 'flex', alignItems: 'center' }}>
      <MeterBar>
        <div ref={fillRef} style={{ background }} />
      </MeterBar>
      <GateSlider
        {...slider}
        label="Gate threshold"
        format={(value) => value.toFixed(2)}
        sx={{ '& .MuiSlider-rail, & .MuiSlider-track': { visibility: 'hidden' } }}
      />
    </Box>
  )
}

export function RadioGateClosedVolumeSlider(props: GateSliderProps) {
  return <GateSlider {...props} label="Engine volume" format={formatPercent} />
}

/**
 * `format` serves both the value bubble and the text for screen readers, so the two agree.
 */
function GateSlider(
  props: GateSliderProps & {
    label: string
    format: (value: number) => string
    sx?: SliderProps['sx']
  },
) {
  return (
    <Slider
      className={RADIO_GATE_SLIDER_CLASS}
      sx={props.sx}
      min={0}
      max={1}
      step={0.01}
      shiftStep={0.1}
      value={props.value}
      valueLabelDisplay="auto"
      valueLabelFormat={props.format}
      getAriaValueText={props.format}
      aria-label={props.label}
      onChange={(_event, value) => props.onChange(value)}
      onChangeCommitted={(_event, value) => props.onChangeCommitted(value)}
    />
  )
}

function clipAt(fraction: number): string {
  // Cuts from the right: 0.75 gives an inset of 25%. Clamping shows a negative correlation as an
  // empty bar.
  return `inset(0 ${100 * (1 - clamp(fraction, 0, 1))}% 0 0)`
}
