export enum TroubleshootingStatus {
  SUCCESS = 'success',
  ERROR = 'error',
  WARNING = 'warning',
  /** A fact that needs no action. */
  INFO = 'info',
  /** The check can't tell, because its data is missing or still loading. */
  UNKNOWN = 'unknown',
}

/** What a check makes of its data. `CheckRow` redacts it before it is shown or reported. */
export interface Outcome {
  readonly status: TroubleshootingStatus
  /** Without one, the row shows the check's waiting text. */
  readonly message?: string
  /** The facts on which the outcome rests. Support reads these field names. */
  readonly details?: object
}

export const success = outcomeWith(TroubleshootingStatus.SUCCESS)
export const failure = outcomeWith(TroubleshootingStatus.ERROR)
export const warning = outcomeWith(TroubleshootingStatus.WARNING)
export const info = outcomeWith(TroubleshootingStatus.INFO)
export const unknown = outcomeWith(TroubleshootingStatus.UNKNOWN)

function outcomeWith(status: TroubleshootingStatus) {
  return (message?: string, details?: object): Outcome => ({ status, message, details })
}
