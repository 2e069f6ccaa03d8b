/*
 * Answers two plain reads as JSON: the application's version and platform, and the configured
 * color customizations, or an empty list.
 */
import { app } from 'electron'
import { globalConfig } from '../../config/store.ts'
import { jsonRoute } from './answers.ts'

export const getAppVersion = jsonRoute(() => ({
  version: app.getVersion(),
  arch: process.arch,
  platform: process.platform,
}))

export const getColorCustomizations = jsonRoute(() => globalConfig.colorCustomizations ?? [])
