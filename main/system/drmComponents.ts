/*
 * Waits for the shell's DRM installer, reports its state, and cleans up when it fails. The
 * installer is looked up on the `electron` module at each use, so on a shell without one waiting
 * ends at once and the report has no ids and an empty status. The failure path deletes the
 * module's files from the user data folder, shows which paths it tried, and ends the process.
 */
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import * as electron from 'electron'
import type { CDMInformation } from '../../shared/ipc/utils.ts'

/** The installer of the DRM module, which only builds of the shell for protected video have. */
interface Components {
  readonly WIDEVINE_CDM_ID: string
  readonly MEDIA_FOUNDATION_WIDEVINE_CDM_ID: string
  whenReady(): Promise<unknown>
  status(): CDMInformation['status']
}

const COMPONENT_FILES = ['WidevineCdm', 'CdmStorage.db', 'CdmStorage.db-journal']

/** A shell without an installer has nothing to wait for. */
export async function waitForDrmComponents(): Promise<void> {
  await findComponents()?.whenReady()
}

export function getCDMInformation(): CDMInformation {
  const components = findComponents()
  return {
    widevineCdmId: components?.WIDEVINE_CDM_ID,
    mediaFoundationWidevineCdmId: components?.MEDIA_FOUNDATION_WIDEVINE_CDM_ID,
    status: components?.status() ?? {},
  }
}

/** Deletes what a broken installation of the DRM module leaves behind, tells the user and exits. */
export async function exitAfterFailedReadiness(failure: unknown): Promise<void> {
  const { app, dialog } = electron
  console.error('Failed to install required components, likely Widevine CDM')
  console.error(failure)

  const paths = COMPONENT_FILES.map((name) => join(app.getPath('userData'), name))
  for (const path of paths) {
    console.info(`Deleting ${path}...`)
    try {
      // `force` makes a missing path count as deleted, and `recursive` is needed for directories.
      // A path that can't be deleted is logged, and the loop goes on to the next.
      await rm(path, { recursive: true, force: true })
      console.info('Deleted', path)
    } catch (error) {
      console.error('Failed to delete', path, error)
    }
  }

  dialog.showErrorBox(
    'Failed to install required components',
    [
      "Ravelton failed to start because it couldn't install required components, likely Widevine CDM.",
      '',
      'We have attempted to delete the following directories (if they existed) to try to fix the issue:',
      ...paths.map((path) => `- ${path}`),
      '',
      'Please ensure these directories are deleted and restart the application to try again. If this error persists, please open a ticket on our Discord server.',
    ].join('\n'),
  )
  // Comes last because `app.exit` ends the process without asking windows to close. The code 1
  // marks the start as failed.
  app.exit(1)
}

/**
 * The namespace import makes this test possible: `in` asks whether the export exists before
 * anything reads it.
 */
function findComponents(): Components | undefined {
  return 'components' in electron ? (electron.components as Components | undefined) : undefined
}
