import type { BrowserWindow, Debugger } from 'electron'

/** Attaches the debugging protocol to a window's page. An earlier attachment is ended: the newest wins. */
export function getDebugger(target: BrowserWindow, protocolVersion = '1.3'): Debugger {
  const attachment = target.webContents.debugger
  if (attachment.isAttached()) attachment.detach()
  attachment.attach(protocolVersion)
  return attachment
}

/** `Result` names what the caller reads of the command's answer. */
export function sendCommand<Result = unknown>(
  attachment: Debugger,
  method: string,
  parameters: object = {},
): Promise<Result> {
  return attachment.sendCommand(method, parameters)
}
