/*
 * Offers drivers in a searchable field, each with the team's colour, name and team. The options
 * are plain racing numbers, and everything shown or searched is looked up from them in
 * `driverList`. A choice goes out through `onChange` and comes back as `value`, as the field keeps
 * no selection of its own.
 */
import Autocomplete, { createFilterOptions } from '@mui/material/Autocomplete'
import Box from '@mui/material/Box'
import type { SxProps } from '@mui/material/styles'
import TextField from '@mui/material/TextField'
import Typography from '@mui/material/Typography'
import { useCallback, useMemo } from 'react'
import type { DriverList } from '../../../shared/liveTiming/state.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { teamColorOfDriver } from '../timing/teamColor.ts'
import { driverCode, driverName } from './driverNames.ts'

interface DriverSelectProps {
  readonly label: string
  readonly driverList: DriverList
  /** The racing numbers to offer, in this order. Those that `driverList` lacks are left out. */
  readonly driverNumbers: readonly string[]
  readonly value: string | undefined
  readonly onChange: (driverNumber: string) => void
  readonly size?: 'small' | 'medium'
  readonly noOptionsText?: string
  readonly sx?: SxProps
}

/** Picks one driver. Typed text is matched against name, code, number and team. */
export function DriverSelect({
  label,
  driverList,
  driverNumbers,
  value,
  onChange,
  ...field
}: DriverSelectProps) {
  const { colorCustomizations } = useConfig().config
  // Memoized so that the array stays the same one between renders until the numbers or the driver
  // list change.
  const options = useMemo(
    () => driverNumbers.filter((driverNumber) => driverList[driverNumber]),
    [driverNumbers, driverList],
  )
  // The field drops the typed text whenever this function changes.
  const nameOf = useCallback(
    (driverNumber: string) => {
      const driver = driverList[driverNumber]
      // `||` rather than `??`, because a driver without names gives an empty string. The next
      // choices are the full name, then the code, and for number 12 with none of these "#12".
      return driverName(driver) || driver?.FullName || driverCode(driver, driverNumber)
    },
    [driverList],
  )
  // Typed text is searched for in this joined string, so it can match the code or the number even
  // though the field shows the name. Missing parts join as empty text.
  const filterOptions = createFilterOptions<string>({
    stringify(driverNumber) {
      const { Tla, TeamName } = driverList[driverNumber] ?? {}
      return [nameOf(driverNumber), Tla, driverNumber, TeamName].join(' ')
    },
  })
  // The colour goes through `style` because it varies by driver; in `sx`, each colour would
  // produce a CSS class of its own.
  const swatchOf = (driverNumber: string) => (
    <Box
      component="span"
      sx={{ flex: 'none', width: 4, height: 18, borderRadius: 1 }}
      style={{ backgroundColor: teamColorOfDriver(driverList[driverNumber], colorCustomizations) }}
    />
  )
  // A value that isn't on offer selects nothing: with "4" given and only "1" and "16" in the
  // options, the field is empty until a driver is picked.
  const selected = options.find((driverNumber) => driverNumber === value)

  // `field` is spread first, so the props set here win over it. `key` is taken out of the option's
  // props because React wants it passed directly, not in a spread. The text field's nested
  // `slotProps` are merged level by level: replacing them whole would lose the input wiring that
  // the autocomplete puts there.
  return (
    <Autocomplete
      {...field}
      options={options}
      // The kit's types forbid null without a clear button, but only null keeps the field controlled.
      value={(selected ?? null) as string}
      onChange={(_event, driverNumber) => onChange(driverNumber)}
      getOptionLabel={nameOf}
      getOptionKey={(driverNumber) => driverNumber}
      filterOptions={filterOptions}
      disableClearable
      autoHighlight
      openOnFocus
      slotProps={{ popper: { placement: 'bottom-start', sx: { minWidth: 300 } } }}
      renderOption={({ key, ...option }, driverNumber) => (
        <Box component="li" key={key} {...option} sx={{ gap: 1, whiteSpace: 'nowrap' }}>
          {swatchOf(driverNumber)}
          {nameOf(driverNumber)}
          <Typography variant="body2" color="textSecondary" noWrap sx={{ ml: 'auto' }}>
            {driverList[driverNumber]?.TeamName}
          </Typography>
        </Box>
      )}
      renderInput={({ slotProps, ...input }) => (
        <TextField
          {...input}
          label={label}
          slotProps={{
            ...slotProps,
            input: {
              ...slotProps.input,
              startAdornment: selected && (
                <Box sx={{ display: 'flex', ml: 1 }}>{swatchOf(selected)}</Box>
              ),
            },
          }}
        />
      )}
    />
  )
}
