/** The status of a mini-sector that a car has reached; before that it is 0. */
export enum SegmentStatus {
  NOT_IMPROVED = 2048,
  PERSONAL_BEST = 2049,
  OVERALL_BEST = 2051,
  STOPPED = 2052,
  RETIRED = 2068,
  IN_PIT = 2064,
}

/** The feed sends either the text or the number. */
export enum PositionStatus {
  OnTrack = 'OnTrack',
  OffTrack = 'OffTrack',
  OnTrackInt = 1,
  OffTrackInt = 0,
}

export enum CarDataChannel {
  RPM = 0,
  Speed = 2,
  Gear = 3,
  Throttle = 4,
  Brake = 5,
  /** From 2026 on it holds the bits of the active aerodynamics. */
  DRS = 45,
}

const DRIVER_STATUS_BITS = {
  Stopped: 4,
  Retired: 8,
  InPit: 16,
  PitOut: 32,
  ShowPosition: 64,
  KnockedOut: 128,
  Cutoff: 256,
  Outlap: 512,
  TakenChequered: 1024,
} as const

export type DriverStatusFlags = Readonly<Record<keyof typeof DRIVER_STATUS_BITS, boolean>>

/** Written out, because the local API decodes every car's status for every request. */
export function decodeDriverStatusFlags(status: number): DriverStatusFlags {
  return {
    Stopped: !!(status & DRIVER_STATUS_BITS.Stopped),
    Retired: !!(status & DRIVER_STATUS_BITS.Retired),
    InPit: !!(status & DRIVER_STATUS_BITS.InPit),
    PitOut: !!(status & DRIVER_STATUS_BITS.PitOut),
    ShowPosition: !!(status & DRIVER_STATUS_BITS.ShowPosition),
    KnockedOut: !!(status & DRIVER_STATUS_BITS.KnockedOut),
    Cutoff: !!(status & DRIVER_STATUS_BITS.Cutoff),
    Outlap: !!(status & DRIVER_STATUS_BITS.Outlap),
    TakenChequered: !!(status & DRIVER_STATUS_BITS.TakenChequered),
  }
}

export const isStopped = (status: number) => !!(status & DRIVER_STATUS_BITS.Stopped)
export const isRetired = (status: number) => !!(status & DRIVER_STATUS_BITS.Retired)
export const isKnockedOut = (status: number) => !!(status & DRIVER_STATUS_BITS.KnockedOut)
export const isTakenChequered = (status: number) => !!(status & DRIVER_STATUS_BITS.TakenChequered)

/** Whether the time that a car took for such a mini-sector says nothing about its pace. */
export function isUnusableSegmentStatus(code: number | undefined): boolean {
  return (
    code === SegmentStatus.IN_PIT ||
    code === SegmentStatus.STOPPED ||
    code === SegmentStatus.RETIRED
  )
}
