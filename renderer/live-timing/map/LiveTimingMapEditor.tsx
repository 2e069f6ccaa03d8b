/*
 * Lets the user browse the circuits of the configured service on the same map component that the
 * track map uses. The list is fetched and sorted in `LiveTimingMapEditor`, then handed to
 * `CircuitBrowser`, which keeps the choice and draws the chosen circuit. A failed request leads to
 * the same empty state as an empty list, because both arrive there as an empty array.
 */
import Autocomplete, { createFilterOptions } from '@mui/material/Autocomplete'
import Box from '@mui/material/Box'
import Paper from '@mui/material/Paper'
import TextField from '@mui/material/TextField'
import { useState } from 'react'
import useSWR from 'swr'
import { fetchCircuitList, type ListedCircuit } from '../../../shared/maker/circuitData.ts'
import { TransparentWindowFrame } from '../../components/circuit/TransparentWindowFrame.tsx'
import { CountryFlag } from '../../components/countries/CountryFlag.tsx'
import { countriesById } from '../../components/countries/countries.ts'
import { CircuitMap } from '../../components/track-map/CircuitMap.tsx'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { LoadingIndicator } from '../../main_window/kit/LoadingIndicator.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'

/**
 * Matches the typed text against more than the visible label, so a country's name or its
 * two-letter code finds a circuit too. A country that isn't known adds empty strings and leaves
 * name and year searchable.
 */
const filterCircuits = createFilterOptions<ListedCircuit>({
  stringify({ name, year, countryKey }) {
    const country = countriesById(countryKey)
    return [name, year, country?.countryName ?? '', country?.isoCode2 ?? ''].join(' ')
  },
})

/** Shows any circuit of the maker's service with all its layers. It needs no timing and saves nothing. */
export function LiveTimingMapEditor() {
  useDocumentTitle('Map Editor — Ravelton')
  const { config } = useConfig()
  // The window has the track map's form, which is fixed when it opens.
  const [isTransparent] = useState(config.telemetryTrackMapTransparent)
  // The endpoint is part of the key, so changing it in the settings loads the list of the new
  // service. Newer seasons come first, and names decide within a season: all of 2025 from A to Z,
  // then 2024.
  const { data: circuits, isLoading } = useSWR(
    ['circuits', config.f1rvAPIEndpoint] as const,
    async ([, baseUrl]) =>
      (await fetchCircuitList(baseUrl)).sort(
        (a, b) => b.year - a.year || a.name.localeCompare(b.name),
      ),
    { revalidateOnFocus: false },
  )
  return (
    <TransparentWindowFrame isTransparent={isTransparent}>
      {isLoading && !circuits ? <LoadingIndicator /> : <CircuitBrowser circuits={circuits ?? []} />}
    </TransparentWindowFrame>
  )
}

function CircuitBrowser({ circuits }: { readonly circuits: readonly ListedCircuit[] }) {
  // Stays undefined until the user chooses, and the first circuit stands in meanwhile: by the
  // sorting above, the first name of the newest season. A choice outlasts a reload of the list.
  const [picked, setPicked] = useState<ListedCircuit>()
  const circuit = picked ?? circuits[0]
  if (!circuit) {
    return (
      <EmptyState
        title="No circuits to show"
        description="The list of circuits is empty or could not be loaded. Ravelton keeps trying."
      />
    )
  }
  // The field can't be cleared, so `onChange` hands over a circuit each time and `picked` never
  // falls back to undefined.
  return (
    <>
      <Paper sx={{ mx: 8, mt: 1, p: 1 }}>
        <Autocomplete
          size="small"
          options={circuits}
          value={circuit}
          onChange={(_event, chosen) => setPicked(chosen)}
          getOptionLabel={labelOf}
          filterOptions={filterCircuits}
          disableClearable
          autoHighlight
          renderOption={({ key, ...option }, listed) => (
            <Box component="li" key={key} {...option} sx={{ gap: 1 }}>
              <Flag circuit={listed} />
              {labelOf(listed)}
            </Box>
          )}
          renderInput={({ slotProps, ...input }) => (
            <TextField
              {...input}
              label="Circuit"
              slotProps={{
                ...slotProps,
                input: { ...slotProps.input, startAdornment: <Flag circuit={circuit} /> },
              }}
            />
          )}
        />
      </Paper>
      <Box sx={{ height: 'calc(100% - 72px)' }}>
        <CircuitMap
          circuitId={{ circuitKey: String(circuit.key), season: String(circuit.year) }}
          hasAllLayers
        />
      </Box>
    </>
  )
}

function Flag({ circuit }: { readonly circuit: ListedCircuit }) {
  return (
    <CountryFlag
      countryCode={countriesById(circuit.countryKey)?.isoCode2}
      width={22}
      style={{ marginLeft: 4 }}
    />
  )
}

/**
 * The year is needed because a circuit can be listed for several seasons under one name.
 */
function labelOf({ name, year }: ListedCircuit): string {
  return `${name} ${year}`
}
