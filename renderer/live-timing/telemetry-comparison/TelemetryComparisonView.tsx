/*
 * Draws a finished comparison of two laps: header, notes, charts and corner tables, both in the
 * window and for the share card's image. The two laps are analysed once, and the parts below read
 * that analysis instead of the raw laps. Units, colours and panel choices are applied afterwards,
 * so changing them doesn't repeat the analysis. The same content props that feed the view are
 * packed into the card, which is how the image can show the same comparison.
 */
import Box from '@mui/material/Box'
import type { MouseEvent } from 'react'
import { memo, useMemo } from 'react'
import type { Units } from '../../../shared/config/enumerations.ts'
import type { ShareCardSpec } from '../../../shared/ipc/screenshot.ts'
import type { CircuitCorners } from '../../../shared/telemetry/cornerConsensus.ts'
import type { LapComparison } from '../../../shared/telemetry/lapComparison.ts'
import { ShareCardButton } from '../../components/share-cards/ShareCardButton.tsx'
import { useShareCard } from '../../components/share-cards/useShareCard.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'
import { analyseComparison } from './analysis.ts'
import type { ViewSettings } from './ChartSettingsMenu.tsx'
import { ChartSettingsMenu } from './ChartSettingsMenu.tsx'
import { ComparisonHeader } from './ComparisonHeader.tsx'
import { ChartStack } from './charts/ChartStack.tsx'
import { useLineColors, usePitColor } from './colors.ts'
import { CornerConsensusStrip } from './corners/CornerConsensusStrip.tsx'
import { CornerTable } from './corners/CornerTable.tsx'
import { CornerTypeSummary } from './corners/CornerTypeSummary.tsx'
import type { BySide, ComparisonSide } from './lapVocabulary.ts'
import { bySide, SIDES } from './lapVocabulary.ts'
import { LapNotesIcon, LapNotesList } from './notes/LapNotes.tsx'
import { buildLapNotes } from './notes/noteTexts.ts'
import type { UnavailablePanels } from './panels.ts'
import {
  availablePanels,
  normalisePanelOrder,
  orderedPanels,
  otherPanels,
  visiblePanels,
} from './panels.ts'
import type { SideDriver } from './tags.tsx'

/** What the view shows. It is also what the share card is sent, so it holds only data. */
export interface ComparisonContent {
  readonly comparison: LapComparison
  readonly reference: ComparisonSide
  /**
   * The lap on the comparison side. It is named differently here because comparison already holds
   * the data of both laps.
   */
  readonly other: ComparisonSide
  readonly circuit?: CircuitCorners
  readonly sessionLabel?: string
  readonly units: Units
  /**
   * Panel keys in plain strings. They pass through the helpers in panels.ts before use, both for
   * the charts and for the card.
   */
  readonly hiddenPanels: readonly string[]
  readonly panelOrder: readonly string[]
  readonly axisValuesInGutter?: boolean
}

interface TelemetryComparisonViewProps extends ComparisonContent {
  readonly width: number
  readonly panelHeight?: number
  /** Without it, the view has no settings menu. */
  readonly menu?: {
    readonly settings: ViewSettings
    readonly onChange: (change: Partial<ViewSettings>) => void
  }
  /**
   * Leaves out the settings menu, the share button and the right-click handler, none of which
   * belong in a still image.
   */
  readonly forScreenshot?: boolean
}

/**
 * Shared by the button and the right-click, so both ways of sharing are counted under one name.
 */
const SHARE_ANALYTICS = 'telemetry_comparison'
const ALL_AVAILABLE: UnavailablePanels = new Map()
/**
 * Kept outside the component, like the empty map above, so the menu receives the same object on
 * each render. The text is the reason given for the missing panel.
 */
const DELTA_UNAVAILABLE: UnavailablePanels = new Map([['delta', 'Needs both laps.']])

export const TelemetryComparisonView = memo(function TelemetryComparisonView({
  width,
  panelHeight = 92,
  menu,
  forScreenshot = false,
  ...content
}: TelemetryComparisonViewProps) {
  const { comparison, reference, other, circuit, units, hiddenPanels, panelOrder } = content
  const { liveTimingTelemetryShowConfidenceNotes: showsNotesInFull } = useConfig().config
  // The sides object is built inside the callback because a fresh one among the dependencies would
  // defeat the memo. Width, units and panel settings are absent, as the analysis doesn't use them.
  const analysis = useMemo(
    () => analyseComparison(comparison, { reference, comparison: other }, circuit),
    [comparison, reference, other, circuit],
  )
  const colors = useLineColors({ reference: reference.color, comparison: other.color })
  // toSideDrivers returns a new object on every render; the deep comparison keeps the previous one
  // while its contents are equal, so the charts and tables see a stable prop.
  const drivers = useDeepEqualMemo(toSideDrivers(analysis.sides, colors))
  const pitColor = usePitColor()

  // Any lap with a finite coverage is counted as at least 2 bins, so 2 can simply be that floor
  // and says nothing about real overlap. More than 2 shared bins are required, and a speed series
  // on both sides.
  const hasDelta = analysis.drawn.both > 2 && SIDES.every((side) => comparison[side].values.speed)
  const unavailable = hasDelta ? ALL_AVAILABLE : DELTA_UNAVAILABLE
  const visible = visiblePanels(hiddenPanels)
  // What the user wants to see, minus what these laps can't supply. The two sets stay apart so
  // that a missing delta isn't mistaken for a panel the user has hidden.
  const shown = availablePanels(visible, unavailable.keys())

  // Content is the rest of the props, so width, panel height, menu and the screenshot flag stay
  // out of the card. Hidden panels are derived from the user's choice, not from what is available,
  // and the order is normalised.
  const card: ShareCardSpec<ComparisonContent> = {
    type: 'telemetry-comparison',
    props: {
      ...content,
      hiddenPanels: otherPanels(visible),
      panelOrder: normalisePanelOrder(panelOrder),
    },
  }
  const share = useShareCard(card, SHARE_ANALYTICS)
  function shareOnRightClick({ target, currentTarget }: MouseEvent): void {
    // React also passes on the events of menus and popovers, which lie outside the view.
    const isInView = target instanceof Element && currentTarget.contains(target)
    // Right-clicks on a button, or on an icon inside one, don't share.
    if (isInView && !target.closest('button')) void share()
  }

  // Built once for both places they can appear: the full list under the header, or an icon within
  // it, depending on the config.
  const notes = buildLapNotes(analysis, units)
  const format = {
    units,
    timeDecimals: analysis.confidence.interiorTimeDecimals,
    pitColor,
    pitLaneColumn: analysis.pitRanges.length > 0,
  }

  // The corner strip needs a consensus and the corner table needs rows, so each is left out when
  // it would be empty. The type summary is always drawn; its lap delta is the last cumulative
  // value, or 0 when the series is empty.
  return (
    <Box
      onContextMenu={forScreenshot ? undefined : shareOnRightClick}
      sx={{ display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 0.75 }}
    >
      <ComparisonHeader
        notesIcon={!showsNotesInFull && <LapNotesIcon notes={notes} />}
        analysis={analysis}
        colors={colors}
        pitColor={pitColor}
        sessionLabel={content.sessionLabel}
        units={units}
        forScreenshot={forScreenshot}
      >
        {!forScreenshot && (
          <div>
            {menu && <ChartSettingsMenu {...menu} unavailable={unavailable} />}
            <ShareCardButton
              spec={card}
              title="Copy this comparison as an image"
              analytics={SHARE_ANALYTICS}
            />
          </div>
        )}
      </ComparisonHeader>
      {showsNotesInFull && <LapNotesList notes={notes} />}
      <ChartStack
        analysis={analysis}
        panels={orderedPanels(panelOrder).filter(({ key }) => shown.has(key))}
        drivers={drivers}
        width={width}
        panelHeight={panelHeight}
        axisValuesInGutter={content.axisValuesInGutter ?? false}
        units={units}
        pitColor={pitColor}
      />
      {circuit && circuit.consensus.length > 0 && (
        <CornerConsensusStrip consensus={circuit.consensus} units={units} />
      )}
      <CornerTypeSummary
        corners={analysis.rows}
        straights={analysis.straights}
        lapTimeDelta={comparison.cumulativeTimeDelta.at(-1) ?? 0}
        stillRunning={SIDES.some((side) => analysis.partial[side])}
        drivers={drivers}
        format={format}
      />
      {analysis.rows.length > 0 && (
        <CornerTable
          corners={analysis.rows}
          drivers={drivers}
          distanceScale={analysis.distanceScale}
          format={format}
        />
      )}
    </Box>
  )
})

function toSideDrivers(sides: BySide<ComparisonSide>, colors: BySide<string>): BySide<SideDriver> {
  // When a driver is compared with himself, both sides carry the same letters, so the lap number
  // is added to tell them apart. HAM lap 7 against HAM lap 9 gets the laps; HAM against NOR gets
  // none.
  const isOneDriver = sides.reference.driverNumber === sides.comparison.driverNumber
  return bySide((side) => {
    const { label, driverNumber, lap } = sides[side]
    return { tla: label, driverNumber, color: colors[side], lap: isOneDriver ? lap : undefined }
  })
}
