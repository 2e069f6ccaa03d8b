/*
 * Lists the stewards' incidents of a session, each with its cars, its latest ruling and the
 * messages that led there. Nothing is stored here: getIncidents rebuilds the incidents from the
 * race control messages, once for the empty check and again for the list. IncidentEntry then turns
 * one incident into a heading, a coloured badge and a history of steps.
 */
import GavelTwoTone from '@mui/icons-material/GavelTwoTone'
import { styled } from '@mui/material/styles'
import { memo } from 'react'
import type { DriverList, F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { driverCode } from '../../../components/drivers/driverNames.ts'
import { Label, LabelColor } from '../../../main_window/kit/Label.tsx'
import { useSetupWindowState } from '../../../main_window/kit/useSetupWindowState.ts'
import { PanelHeader, PanelWindow } from '../PanelWindow.tsx'
import { PanelDriverTag } from '../panelDrivers.tsx'
import { getIncidents, type Incident, type IncidentStage, type IncidentStep } from './incidents.ts'

const TOPICS = ['RaceControlMessages', 'DriverList', 'SessionInfo'] as const

/**
 * A Record over the stages makes the type check fail when a new stage has no color.
 */
const STAGE_COLORS: Readonly<Record<IncidentStage, LabelColor>> = {
  noted: LabelColor.DEFAULT,
  investigated: LabelColor.WARNING,
  dismissed: LabelColor.SUCCESS,
  penalised: LabelColor.ERROR,
  served: LabelColor.INFO,
  other: LabelColor.DEFAULT,
}

/**
 * The rules address the plain header, h2, ol and li elements of IncidentEntry, so its markup and
 * these selectors have to change together.
 */
const Entry = styled('article')(({ theme }) => ({
  display: 'grid',
  gap: 6,
  padding: theme.spacing(1.5, 2),
  borderBottom: `1px solid ${theme.palette.divider}`,
  '& header': { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 4 },
  '& header > span': { marginLeft: 'auto' },
  '& h2': { margin: 0, fontSize: 15, fontWeight: 500, lineHeight: 1.3 },
  '& ol': { margin: 0, padding: 0, color: theme.palette.text.secondary, fontSize: 12 },
  '& li': { display: 'flex', justifyContent: 'space-between', gap: 12 },
  '& li span': { flex: 'none' },
}))

export function LiveTimingInvestigations() {
  useSetupWindowState('f1.live-timing.investigations')
  return (
    <PanelWindow
      title="Investigations"
      topics={TOPICS}
      isEmpty={(state) => getIncidents(state.RaceControlMessages?.Messages).length === 0}
      empty={{
        Icon: GavelTwoTone,
        title: 'No incidents',
        reason: 'Incidents appear here as soon as race control notes them.',
      }}
    >
      {(state) => <Investigations state={state} />}
    </PanelWindow>
  )
}

const Investigations = memo(function Investigations({ state }: { state: F1LiveTimingState }) {
  return (
    <>
      <PanelHeader title="Investigations" state={state} />
      {getIncidents(state.RaceControlMessages?.Messages).map((incident) => (
        <IncidentEntry key={incident.id} incident={incident} driverList={state.DriverList} />
      ))}
    </>
  )
})

function IncidentEntry({
  incident,
  driverList,
}: {
  incident: Incident
  driverList: DriverList | undefined
}) {
  const { driverNumbers, offence, place, steps } = incident
  // Steps are kept oldest first, so the last one is where the incident stands now.
  const latest = steps.at(-1)

  /** A step that concerns only some of the incident's cars says which. */
  function describe(step: IncidentStep): string {
    // This stage only has the general label "Stewards", so the message itself says more.
    if (step.stage === 'other') return step.text
    const codes = step.driverNumbers.map((number) => driverCode(driverList?.[number], number))
    // In an incident of cars 8 and 21, a penalty for 21 alone gives 1 < 2, and the label gets that
    // car's code in brackets. A step that names no car, or as many as the incident has, stays as
    // it is.
    const isPartial = codes.length > 0 && codes.length < driverNumbers.length
    return isPartial ? `${step.label} (${codes.join(', ')})` : step.label
  }

  // The heading reads like "Turn 4 · Causing a collision". A missing place is left out, and a
  // missing offence becomes "Incident".
  return (
    <Entry>
      <header>
        {driverNumbers.map((driverNumber) => (
          <PanelDriverTag key={driverNumber} driverList={driverList} driverNumber={driverNumber} />
        ))}
        {latest && <Label color={STAGE_COLORS[latest.stage]}>{latest.label}</Label>}
      </header>
      <h2>
        {[place, offence ?? 'Incident']
          .flatMap((text) => (text ? toSentenceCase(text) : []))
          .join(' · ')}
      </h2>
      <ol>
        {steps.map((step) => (
          <li key={step.id} title={step.text}>
            {describe(step)}
            {step.lap !== undefined && <span>Lap {step.lap}</span>}
          </li>
        ))}
      </ol>
    </Entry>
  )
}

/** Race control writes in capitals; abbreviations keep theirs. */
function toSentenceCase(text: string): string {
  // Everything is lowered first, then the first character and the listed abbreviations are raised
  // again: "USE OF DRS" gives "Use of DRS".
  return text
    .toLowerCase()
    .replace(/^.|\b(drs|vsc|sc\d?|fia|s?q\d)\b/g, (match) => match.toUpperCase())
}
