/*
 * Exposes the bridge to the page as `window.f1rv`, across Electron's context isolation.
 */
import { contextBridge } from 'electron'
import { f1rv } from './bridge.ts'

contextBridge.exposeInMainWorld('f1rv', f1rv)
