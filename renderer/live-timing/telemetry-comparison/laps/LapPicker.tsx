/*
 * Lets the user choose a lap for one side of the comparison, either a fixed lap or a mode that
 * follows another one. `buildRows` turns the resolved side into rows, and each row carries the
 * choice that is handed to `onChange` when it is picked. The same row component draws the list and
 * the unfocused field, while `textOf` supplies the plain text for searching and for screen
 * readers. The selection itself is held by the parent; only the focus is state here.
 */
import Autocomplete from '@mui/material/Autocomplete'
import { styled } from '@mui/material/styles'
import TextField from '@mui/material/TextField'
import { useState } from 'react'
import { NeutralisationKind } from '../../../../shared/liveTiming/neutralisation.ts'
import { notNull } from '../../../../shared/notNull.ts'
import { TrackStatusCode, trackStatusColors } from '../../../components/timing/TrackStatusBadge.tsx'
import { isReadableColor, useReadableColor } from '../../../main_window/kit/contrast.ts'
import { Label } from '../../../main_window/kit/Label.tsx'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../../../main_window/kit/useDeepEqualMemo.ts'
import { tabularNumbersStyle } from '../../tabularNumbersStyle.ts'
import { usePitColor } from '../colors.ts'
import type { LapChoice, LapOption } from '../lapVocabulary.ts'
import { findLapOption } from './lapOptions.ts'
import type { ResolvedSide } from './lapSelection.ts'
import { LAP_MODE_LABELS } from './pitLapNotice.ts'

interface LapPickerProps {
  readonly label: string
  readonly side: ResolvedSide
  readonly offerSameLap: boolean
  readonly onChange: (choice: LapChoice) => void
}

interface PickerRow {
  readonly choice: LapChoice
  /** The lap that the row stands for at the moment. */
  readonly option?: LapOption
  /**
   * The published lap time, "in progress" for the open lap, or "no time".
   */
  readonly timeText: string
}

/**
 * The text is what the label shows; the status picks its colour from the user's track status
 * colours.
 */
const NEUTRALISATION_TAGS = {
  [NeutralisationKind.SAFETY_CAR]: { text: 'SC', status: TrackStatusCode.SAFETY_CAR },
  [NeutralisationKind.VIRTUAL_SAFETY_CAR]: { text: 'VSC', status: TrackStatusCode.VSC_DEPLOYED },
}

/**
 * `minWidth: 0` and the hidden overflow let a long time shrink to an ellipsis. Only in the list
 * does the time also grow, which pushes the labels to the right edge.
 */
const Row = styled('span')(({ theme: { palette } }) => ({
  display: 'flex',
  flex: 'auto',
  alignItems: 'baseline',
  gap: 6,
  minWidth: 0,
  overflow: 'hidden',
  whiteSpace: 'nowrap',
  ...tabularNumbersStyle,
  '& b': { color: palette.text.primary },
  '& .time': { overflow: 'hidden', textOverflow: 'ellipsis', color: palette.text.secondary },
  'li > & .time': { flex: 'auto' },
}))

export function LapPicker({ label, side, offerSameLap, onChange }: LapPickerProps) {
  // An open list stays as it is while the polls bring nothing new.
  const rows = useDeepEqualMemo(buildRows(side, offerSameLap))
  // Picking with the mouse blurs the field, which brings the drawn row back at once. After a pick
  // with the keyboard the field keeps its focus and shows plain text until it is left.
  const [isFocused, setIsFocused] = useState(false)
  const { colorCustomizations } = useConfig().config
  const colors = { colorMap: trackStatusColors(colorCustomizations), pitColor: usePitColor() }
  // A fixed row must match the lap as well as the mode. The other rows match on the mode alone,
  // because the lap they stand for changes as the session goes on.
  const selected = rows.find(({ choice }) =>
    choice.mode === 'fixed'
      ? side.mode === 'fixed' && choice.lap === side.lap
      : choice.mode === side.mode,
  )
  // With focus the drawn row gives way to the input, so that the user can type. Without it the
  // input shrinks, as its own text would otherwise repeat the row.
  const drawn = isFocused ? undefined : selected

  return (
    <Autocomplete
      size="small"
      options={rows}
      // The kit's types forbid null without a clear button, but only null keeps the field controlled.
      value={(selected ?? null) as PickerRow}
      onChange={(_event, { choice }) => onChange(choice)}
      onFocus={() => setIsFocused(true)}
      onBlur={() => setIsFocused(false)}
      getOptionLabel={textOf}
      getOptionKey={keyOf}
      isOptionEqualToValue={(a, b) => keyOf(a) === keyOf(b)}
      disabled={!side.car?.options.length}
      noOptionsText="No laps yet"
      disableClearable
      autoHighlight
      openOnFocus
      blurOnSelect="mouse"
      slotProps={{ popper: { placement: 'bottom-start', sx: { minWidth: 300 } } }}
      renderOption={({ key, ...item }, row) => (
        <li key={key} {...item} aria-label={textOf(row)}>
          <LapPickerRow row={row} {...colors} />
        </li>
      )}
      renderInput={({ slotProps, ...input }) => (
        <TextField
          {...input}
          label={label}
          slotProps={{
            ...slotProps,
            htmlInput: {
              ...slotProps.htmlInput,
              style: drawn && { flex: 'none', minWidth: 0, paddingInline: 0 },
            },
            input: {
              ...slotProps.input,
              style: { flexWrap: 'nowrap' },
              startAdornment: drawn && <LapPickerRow row={drawn} {...colors} isInField />,
            },
          }}
        />
      )}
    />
  )
}

interface LapPickerRowProps {
  readonly row: PickerRow
  readonly colorMap: ReturnType<typeof trackStatusColors>
  readonly pitColor: string
  readonly isInField?: boolean
}

function LapPickerRow({ row, colorMap, pitColor, isInField }: LapPickerRowProps) {
  const { choice, option, timeText } = row
  const tag = option?.neutralisation && NEUTRALISATION_TAGS[option.neutralisation]
  const readable = useReadableColor()
  // The label is dropped when the status has no colour or the colour fails `isReadableColor`;
  // `textOf` still names the tag, so searching and the row's `aria-label` keep it.
  const tagColor = tag && colorMap[tag.status]
  return (
    <Row style={isInField ? { paddingLeft: 8, pointerEvents: 'none' } : undefined}>
      {choice.mode === 'fixed' ? (
        <>
          <b style={{ minWidth: '2.5ch' }}>{option?.displayLap}</b>
          <span className="time">{timeText}</span>
        </>
      ) : (
        <>
          {LAP_MODE_LABELS[choice.mode]}
          {option && (
            <span className="time">
              (<b>{option.displayLap}</b> {timeText})
            </span>
          )}
        </>
      )}
      {tag && tagColor && isReadableColor(tagColor) && (
        <Label size="small" customColor={readable(tagColor)}>
          {tag.text}
        </Label>
      )}
      {option?.pit && (
        <Label size="small" customColor={pitColor}>
          {option.pit}
        </Label>
      )}
    </Row>
  )
}

/**
 * The modes come first, then the fixed laps in the order of the car's options. Without a car only
 * the mode rows remain, and the field is disabled.
 */
function buildRows({ car, currentLap, sameLap }: ResolvedSide, offerSameLap: boolean): PickerRow[] {
  const options = car?.options ?? []
  function rowOf(choice: LapChoice, lap: number | undefined): PickerRow {
    const option = findLapOption(options, lap)
    // The open lap is checked first, so it reads "in progress" whatever its option holds. A mode
    // row without an option shows just its label, and this text goes unused.
    const timeText = lap === car?.open?.lap ? 'in progress' : (option?.lapTime ?? 'no time')
    return { choice, option, timeText }
  }
  return [
    ...(offerSameLap ? [rowOf({ mode: 'same' }, sameLap)] : []),
    rowOf({ mode: 'current' }, currentLap),
    ...options.map(({ lap }) => rowOf({ mode: 'fixed', lap }, lap)),
  ]
}

/** What typed text is matched against. */
function textOf({ choice, option, timeText }: PickerRow): string {
  const tag = option?.neutralisation && NEUTRALISATION_TAGS[option.neutralisation].text
  // The display number is used here, not the engine's. Display lap 7 with the time 1:28.008,
  // behind the safety car and ending in the pits, gives "7 1:28.008 SC IN".
  const parts = [option?.displayLap, timeText, tag, option?.pit?.toUpperCase()]
    .filter(notNull)
    .join(' ')
  if (choice.mode === 'fixed') return parts
  return option ? `${LAP_MODE_LABELS[choice.mode]} (${parts})` : LAP_MODE_LABELS[choice.mode]
}

function keyOf({ choice }: PickerRow): string | number {
  // Lap numbers and mode names can't collide. Since the key ignores the time and the tags, a row
  // stays the same option when its lap time arrives.
  return choice.mode === 'fixed' ? choice.lap : choice.mode
}
