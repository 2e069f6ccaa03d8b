import { errorMessage } from '../../../shared/errors.ts'
import { getRefusedResponse, isEngineError } from '../engine/engineErrors.ts'

/** A failure as plain data. Of a refused request it keeps neither address nor headers. */
export function describeForReport(error: unknown): object {
  if (!isEngineError(error)) {
    return { message: errorMessage(error), stack: error instanceof Error ? error.stack : undefined }
  }
  const { code, category, severity, data } = error
  return { code, category, severity, data: getRefusedResponse(error) ?? data.map(describeItem) }
}

function describeItem(item: unknown): unknown {
  return item instanceof Error || isEngineError(item) ? describeForReport(item) : item
}
