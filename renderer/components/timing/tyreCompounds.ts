import { useCallback } from 'react'
import { ColorCustomizationType } from '../../../shared/config/colorCustomizations.ts'
import type { Stint } from '../../../shared/liveTiming/state.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

/** The values are the feed's. */
export enum TyreCompound {
  WET = 'WET',
  INTERMEDIATE = 'INTERMEDIATE',
  SOFT = 'SOFT',
  MEDIUM = 'MEDIUM',
  HARD = 'HARD',
  UNKNOWN = 'UNKNOWN',
  /** A stint that is empty or not announced yet. */
  PENDING = 'PENDING',
  TEST_UNKNOWN = 'TEST_UNKNOWN',
  TEST = 'TEST',
  HYPERSOFT = 'HYPERSOFT',
  ULTRASOFT = 'ULTRASOFT',
  SUPERSOFT = 'SUPERSOFT',
  SUPERHARD = 'SUPERHARD',
}

type CompoundFacts = readonly [name: string, letter: string, color: string]

const COMPOUNDS: Readonly<Record<TyreCompound, CompoundFacts>> = {
  WET: ['wet', 'W', '#0067AD'],
  INTERMEDIATE: ['intermediate', 'I', '#43B02A'],
  SOFT: ['soft', 'S', '#DA291C'],
  MEDIUM: ['medium', 'M', '#FFD100'],
  HARD: ['hard', 'H', '#F0F0EC'],
  UNKNOWN: ['unknown', '?', 'rgba(255, 255, 255, 0.3)'],
  PENDING: ['unannounced', '', 'rgba(255, 255, 255, 0.2)'],
  TEST_UNKNOWN: ['test', 'T', 'rgba(255, 255, 255, 0.5)'],
  TEST: ['test', 'T', 'rgba(255, 255, 255, 0.5)'],
  HYPERSOFT: ['hypersoft', 'HS', '#FFB3C3'],
  ULTRASOFT: ['ultrasoft', 'U', '#B24BA7'],
  SUPERSOFT: ['supersoft', 'SS', '#FF2D2C'],
  SUPERHARD: ['superhard', 'SH', '#FF7F3E'],
}

export const tyreCompoundNames = byCompound(([name]) => name)
export const tyreCompoundLetters = byCompound(([, letter]) => letter)
export const tyreCompoundColors = byCompound(([, , color]) => color)

export const tyreCompoundByColorCustomization: Readonly<
  Partial<Record<ColorCustomizationType, TyreCompound>>
> = {
  [ColorCustomizationType.WET_TIRE]: TyreCompound.WET,
  [ColorCustomizationType.INTERMEDIATE_TIRE]: TyreCompound.INTERMEDIATE,
  [ColorCustomizationType.SOFT_TIRE]: TyreCompound.SOFT,
  [ColorCustomizationType.MEDIUM_TIRE]: TyreCompound.MEDIUM,
  [ColorCustomizationType.HARD_TIRE]: TyreCompound.HARD,
  [ColorCustomizationType.UNKNOWN_TIRE]: TyreCompound.UNKNOWN,
}

/** Gives a compound's colour: the user's first choice for it, else its own; none for another text. */
export function useTyreCompoundColor(): (compound: string) => string | undefined {
  const { colorCustomizations } = useConfig().config
  return useCallback(
    (compound) =>
      colorCustomizations.find(({ type }) => tyreCompoundByColorCustomization[type] === compound)
        ?.colorHex ?? tyreCompoundColors[compound],
    [colorCustomizations],
  )
}

/** Whether the set had run before this stint. */
export function isUsedSet(stint: Stint | undefined): boolean {
  return stint?.New === 'false'
}

/** The feed may name a compound that we don't know, so any text can be looked up. */
function byCompound(pick: (facts: CompoundFacts) => string): Readonly<Record<string, string>> {
  return Object.fromEntries(Object.entries(COMPOUNDS).map(([key, facts]) => [key, pick(facts)]))
}
