import type { BrowserWindow } from 'electron'

const addressesOnTheirWay = new WeakMap<BrowserWindow, string>()

/** The fragment, without its "#" and without one trailing "/". */
export function routeOf(address: string): string {
  const hash = URL.parse(address, 'http://localhost:10101')?.hash ?? ''
  return hash.slice(1).replace(/\/$/, '')
}

/** Starts loading an address in a window, without waiting for it. */
export function loadAddress(target: BrowserWindow, address: string): void {
  void loadAddressAndWait(target, address)
}

/** Resolves when the load has ended, also if it failed. */
export function loadAddressAndWait(target: BrowserWindow, address: string): Promise<void> {
  addressesOnTheirWay.set(target, address)
  return (
    target
      .loadURL(address)
      // Page logging reports failed loads.
      .catch(() => {})
      .finally(() => {
        if (addressesOnTheirWay.get(target) === address) addressesOnTheirWay.delete(target)
      })
  )
}

/** What a window shows or is about to: a new one has no address yet, and a double click mustn't miss it. */
export function addressOf(target: BrowserWindow): string {
  return addressesOnTheirWay.get(target) ?? target.webContents.getURL()
}
