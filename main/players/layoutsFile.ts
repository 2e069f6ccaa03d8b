/*
 * Loads and saves the user's layouts as one JSON file in the user data folder, with its schema
 * written beside it for editors. Reading and writing use the same validator: a read sorts the file
 * into intact, missing or damaged, and a write checks its own output before it replaces anything.
 * Callers get null for a failure, and the error boxes are shown from here. The compiled validator
 * is the state that both directions share.
 */
import { constants } from 'node:fs'
import { access, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { ErrorObject } from 'ajv'
import { app, shell } from 'electron'
import { errorMessage } from '../../shared/errors.ts'
import type { Layouts, LayoutWindow } from '../../shared/ipc/player.ts'
import { stripRootSchemaComment } from '../../shared/jsonSchema.ts'
import type { PlayerData } from '../../shared/players/playerData.ts'
import { NORMAL_MAX_VOLUME_PERCENT } from '../../shared/players/volume.ts'
import { fileExists, isMissingFileError, replaceFile } from '../files.ts'
import { createSavedFile } from '../savedFile.ts'
import { showError } from '../windows/messageBox.ts'
import { layoutsSchema } from './layoutsSchema.ts'

type FoundLayouts =
  | { readonly state: 'intact'; readonly content: Layouts }
  | {
      /**
       * Without an errorBox the read ends quietly with null, as it does when no file has been
       * saved yet.
       */
      readonly state: 'missing' | 'damaged'
      readonly errorBox?: readonly [title: string, text: string]
      /**
       * Set when the validator refuses the content. Broken JSON and duplicate ids leave it out,
       * since a newer schema wouldn't help an editor to show either of them.
       */
      readonly breaksSchema?: boolean
    }

const SCHEMA_NAME = 'layouts.schema.json'
const INVALID_FILE = 'Invalid layouts file'
const DUPLICATE_IDS = 'Found duplicate layout IDs, layout IDs should be unique integers.'

const layoutsPath = join(app.getPath('userData'), 'layouts.f1rv.json')
const file = createSavedFile(layoutsPath, inspectLayouts)
/**
 * Holds the promise and not the finished function, so that calls made while Ajv is still loading
 * share one load and one compilation.
 */
let findSchemaErrors: Promise<(content: unknown) => ErrorObject[] | undefined> | undefined

/** Returns null when there is no usable file; the user has then been told what is wrong with it. */
export async function readLayouts(): Promise<Layouts | null> {
  const found = await file.read()
  if (found.state === 'intact') return found.content

  // The user's editor checks the file against the schema beside it, which may be out of date.
  if (found.breaksSchema) {
    // A schema that can't be written is only logged, so the user still gets the error box about
    // the layouts.
    await writeSchema().catch((error) => console.warn('[layouts] no schema was written:', error))
  }
  if (found.errorBox) showError(...found.errorBox)
  return null
}

export async function writeLayouts(given: Layouts): Promise<true | null> {
  try {
    const layouts = given.layouts.map((one) => ({ ...one, windows: one.windows.map(toStored) }))
    // Layouts that were read earlier can carry a $schema of their own, which then replaces this
    // value but keeps the first place. The check below parses the text again because it must judge
    // what will be on disk: stringify drops undefined members and turns NaN into null.
    const text = JSON.stringify({ $schema: `./${SCHEMA_NAME}`, ...given, layouts }, null, 2)
    // One value that the schema refuses would make every layout in the file unreadable.
    const errors = await validate(JSON.parse(text))
    if (errors) throw new Error(JSON.stringify(errors))
    await file.write(text)
    await writeSchema()
    return true
  } catch (error) {
    showError('Error while writing layouts', errorMessage(error))
    return null
  }
}

export async function revealLayoutsFile(): Promise<null | undefined> {
  console.info('[layouts] the layouts file is', layoutsPath)
  // Success gives undefined and a missing file gives null, so the caller can tell them apart.
  if (await fileExists(layoutsPath)) return void shell.showItemInFolder(layoutsPath)
  showError(
    'No layouts file',
    "You don't have any layouts saved yet, go create some and try again.",
  )
  return null
}

async function inspectLayouts(): Promise<FoundLayouts> {
  try {
    // Write access is asked for as well, so a file that can be read but not changed counts as
    // damaged.
    await access(layoutsPath, constants.R_OK | constants.W_OK)
  } catch (error) {
    return { state: isMissingFileError(error) ? 'missing' : 'damaged' }
  }

  try {
    const content: Layouts = JSON.parse(await readFile(layoutsPath, 'utf8'))
    const errors = await validate(content)
    if (errors) {
      const errorBox = [INVALID_FILE, JSON.stringify(errors)] as const
      return { state: 'damaged', errorBox, breaksSchema: true }
    }
    // The schema can't compare the ids of different layouts. Two layouts with id 3 give a set of
    // size 1, which is less than the length 2.
    const ids = new Set(content.layouts.map(({ id }) => id))
    return ids.size < content.layouts.length
      ? { state: 'damaged', errorBox: [INVALID_FILE, DUPLICATE_IDS] }
      : { state: 'intact', content }
  } catch (error) {
    return { state: 'damaged', errorBox: ['Error reading layouts', errorMessage(error)] }
  }
}

/** The validator is loaded at its first use, since most runs never open the file. */
async function validate(content: unknown): Promise<ErrorObject[] | undefined> {
  // Ajv keeps the errors of the latest check on the validating function, so they are picked up
  // right after the call, before another check can replace them.
  findSchemaErrors ??= import('ajv').then(({ Ajv }) => {
    const isValid = new Ajv().compile(layoutsSchema)
    return (checked) => (isValid(checked) ? undefined : (isValid.errors ?? []))
  })
  return (await findSchemaErrors)(content)
}

function writeSchema(): Promise<void> {
  const text = JSON.stringify(stripRootSchemaComment(layoutsSchema), null, 2)
  return replaceFile(join(app.getPath('userData'), SCHEMA_NAME), text)
}

/** A running player holds some values in forms that the file has no room for. */
function toStored(saved: LayoutWindow): LayoutWindow {
  // The ids become strings because a player may report them as numbers, such as 12 for '12', and
  // the schema accepts strings only. An absent id stays absent.
  const { streamData, playerData } = saved
  return {
    ...saved,
    playerData: playerData && toStoredPlayerData(playerData),
    streamData: {
      ...streamData,
      contentId: streamData.contentId?.toString(),
      meetingKey: streamData.meetingKey?.toString(),
      sessionKey: streamData.sessionKey?.toString(),
    },
  }
}

function toStoredPlayerData(playerData: PlayerData): PlayerData {
  // The members named below come after the spread and so win over the raw values. Those set to
  // undefined disappear when the text is made: a videoQuality object, for example, isn't written,
  // while extra members such as videoQualityWidth pass through, as the schema leaves player data
  // open.
  const { muted, volume, videoQuality, videoQualityBitrate, videoQualityResolution } = playerData
  return {
    // The video engines report what they don't know as null or NaN.
    ...Object.fromEntries(Object.entries(playerData).filter(([, value]) => value !== null)),
    muted: muted ?? true,
    volume: Number.isFinite(volume) ? volume : NORMAL_MAX_VOLUME_PERCENT,
    videoQuality: typeof videoQuality === 'string' ? videoQuality : undefined,
    videoQualityBitrate: Number.isFinite(videoQualityBitrate) ? videoQualityBitrate : undefined,
    videoQualityResolution: videoQualityResolution?.every(Number.isInteger)
      ? videoQualityResolution
      : undefined,
  }
}
