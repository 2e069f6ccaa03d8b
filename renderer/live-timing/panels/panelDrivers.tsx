/*
 * Gives panels a driver's tag and team colour from the feed's driver list. The tag gets its colour
 * through the hook, so a panel that calls the hook itself gets the same colour for a driver as the
 * tags beside it.
 */
import { useCallback } from 'react'
import type { DriverList } from '../../../shared/liveTiming/state.ts'
import { DriverTag } from '../../components/drivers/DriverTag.tsx'
import { driverCode } from '../../components/drivers/driverNames.ts'
import { teamColorOfDriver } from '../../components/timing/teamColor.ts'
import { useReadableColor } from '../../main_window/kit/contrast.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

interface PanelDriverTagProps {
  readonly driverList: DriverList | undefined
  readonly driverNumber: string
  readonly height?: number
}

/** Returns a function that gives a driver's team colour, legible on the page. */
export function useDriverColor(driverList: DriverList | undefined) {
  const { colorCustomizations } = useConfig().config
  const readable = useReadableColor()
  // The function keeps its identity until the list, the custom colours or the contrast function
  // changes, so it can serve as a dependency of other hooks.
  return useCallback(
    (driverNumber: string) =>
      readable(teamColorOfDriver(driverList?.[driverNumber], colorCustomizations)),
    [driverList, colorCustomizations, readable],
  )
}

export function PanelDriverTag({ driverList, driverNumber, height = 20 }: PanelDriverTagProps) {
  const colorOf = useDriverColor(driverList)
  const tla = driverCode(driverList?.[driverNumber], driverNumber)
  return <DriverTag tla={tla} color={colorOf(driverNumber)} height={height} />
}
