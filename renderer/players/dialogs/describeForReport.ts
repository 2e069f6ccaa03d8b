import { errorMessage } from '../../../shared/errors.ts'
import { keepOrigin } from '../../../shared/redaction/redactReport.ts'
import { getRefusedResponse, isEngineError } from '../engine/engineErrors.ts'

/** An address can hold blanks, so one that begins its line is taken to the line's end. */
const ADDRESSES = /^\w+:\/\/.+|\b\w+:\/\/[^\s"]+/gm
/** A stack begins with the error's message. The frames below it name only our own files, so they stay as they are. */
const MESSAGE_LINES = /^(?! +at ).+/gm

/**
 * A failure as plain data, which users post in public. Of an address it keeps only the origin, since a stream's can be
 * signed in path and query. Of a refused request it keeps neither address nor headers.
 */
export function describeForReport(error: unknown): object {
  if (!isEngineError(error)) {
    return {
      message: hideAddresses(errorMessage(error)),
      stack:
        error instanceof Error ? error.stack?.replace(MESSAGE_LINES, hideAddresses) : undefined,
    }
  }
  const { code, category, severity, data } = error
  return { code, category, severity, data: getRefusedResponse(error) ?? data.map(describeItem) }
}

function describeItem(item: unknown): unknown {
  if (typeof item === 'string') return hideAddresses(item)
  return item instanceof Error || isEngineError(item) ? describeForReport(item) : item
}

function hideAddresses(text: string): string {
  return text.replace(ADDRESSES, keepOrigin)
}
