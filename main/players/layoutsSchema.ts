/*
 * Describes the layouts file as a JSON schema, which serves both as the check on each read and
 * write and as the text that is saved beside the file for editors. Small helpers build the
 * repeated shapes, and the object types refer to each other by name through the definitions,
 * starting from Layouts. A change here decides which files that users already have can still be
 * opened, so a new required member or a narrower limit would shut old ones out.
 */
import { JSON_SCHEMA_DRAFT_07 } from '../../shared/jsonSchema.ts'

/**
 * Ends the descriptions of the members that decide which stream a saved window gets, so a user who
 * edits the file can tell them from those kept for reference.
 */
const MATCHES = 'used to match the stream'

/**
 * The limits are spread last and can hold any further keyword. A minimum, maximum or enum is
 * enforced: with 0 and 200 a volume of 201 is refused. A default only informs the reader, because
 * the validator is created without the option that fills defaults in; an absent optional member
 * stays absent.
 */
const field = (type: string, description: string, limits?: object) => ({
  type,
  description,
  ...limits,
})
/**
 * The name must be a key of the definitions below, or the schema fails to compile and no layout
 * can be read or saved. Without a description the member is undefined and is left out of the
 * written text.
 */
const refer = (name: string, description?: string) => ({
  $ref: `#/definitions/${name}`,
  description,
})

/**
 * Objects are closed unless the last argument says otherwise, so a misspelt or unknown member
 * makes the whole file invalid. Two definitions are open: Layouts, whose root also carries the
 * $schema key, and PlayerData, where players store members that aren't listed, such as
 * videoQualityWidth. Removing a member from a closed definition would refuse the files that still
 * contain it.
 */
function define<Properties>(
  title: string,
  required: string[],
  properties: Properties,
  additionalProperties = false,
) {
  // A member listed in properties but not in required may be left out: a window without playerData
  // is valid, one without bounds isn't.
  return { title, type: 'object', additionalProperties, required, properties }
}

// biome-ignore format: one line for each member reads best
export const layoutsSchema = {
  $schema: JSON_SCHEMA_DRAFT_07,
  $comment: 'Users edit this file by hand and keep it for years, so the schema may only grow wider.',
  $ref: '#/definitions/Layouts',
  definitions: {
    Layouts: define('Layouts', ['layouts', 'version'], {
      version: field('string', 'The version of the file', { enum: ['1', '2'] }),
      layouts: field('array', 'The saved layouts', { items: refer('Layout') }),
    }, true),
    Layout: define('Layout', ['id', 'title', 'windows'], {
      id: field('integer', "The layout's unique identifier"),
      title: field('string', "The layout's name"),
      windows: field('array', 'The player windows of the layout', { items: refer('Window') }),
    }),
    Window: define('Window', ['bounds', 'isFullScreen', 'streamData'], {
      streamData: refer('StreamData', 'Identifies the stream of this window'),
      playerData: refer('PlayerData', 'The player preferences that the window starts with'),
      bounds: refer('Bounds', "The window's place and size"),
      isFullScreen: field('boolean', 'Whether the window is full screen'),
      isAlwaysOnTop: field('boolean', 'Whether the window stays on top', { default: false }),
      maintainAspectRatio: field('boolean', 'Whether the window keeps a 16:9 aspect ratio', { default: true }),
      driverData: refer('DriverData', 'Identifies the driver of an onboard stream'),
    }),
    Bounds: define('Bounds', ['x', 'y', 'width', 'height'], {
      x: field('integer', "The window's left edge"),
      y: field('integer', "The window's top edge"),
      width: field('integer', "The width of the window's content"),
      height: field('integer', "The height of the window's content"),
    }),
    DriverData: define('DriverData', ['driverNumber', 'firstName', 'lastName', 'teamName', 'tla'], {
      driverNumber: field('integer', `The driver's racing number; ${MATCHES}`),
      firstName: field('string', "The driver's first name; for reference only"),
      lastName: field('string', "The driver's last name; for reference only"),
      teamName: field('string', "The driver's team; for reference only"),
      tla: field('string', `The driver's three-letter abbreviation; ${MATCHES}`),
    }),
    StreamData: define('StreamData', ['channelId', 'title', 'type'], {
      title: field('string', `The stream's title; ${MATCHES}`),
      manifestV2: field('boolean', 'Whether the stream used a version-2 manifest'),
      channelId: field('integer', `The stream's channel id; ${MATCHES}`),
      contentId: field('string', 'The content that holds the stream'),
      meetingKey: field('string', 'The race weekend that the layout came from; not used to restore'),
      sessionKey: field('string', 'The session that the layout came from; not used to restore'),
      type: field('string', `A main feed or an onboard camera; ${MATCHES}`, { enum: ['additional', 'obc'] }),
      sessionType: field('string', 'The type of that session; not used to restore'),
    }),
    PlayerData: define('PlayerData', ['muted', 'volume'], {
      muted: field('boolean', 'Whether the player starts muted', { default: true }),
      volume: field('number', 'The starting volume; above 100 with volume boost', { minimum: 0, maximum: 200, default: 1 }),
      audioLanguage: field('string', 'The audio language, usually "teamradio" (onboard streams), "eng", "deu", "fra", "spa", "nld", "por" or "fx" (the international feed\'s sound)'),
      videoQuality: field('string', 'The video quality id, usually the vertical resolution, an underscore and the bitrate'),
      videoQualityBitrate: field('number', "The quality's bitrate"),
      videoQualityResolution: field('array', "The quality's resolution: width and height", { items: { type: 'integer' }, minItems: 2, maxItems: 2 }),
      mediaSinkId: field('string', 'The id of the audio output device'),
      mediaSinkLabel: field('string', 'The label of the audio output device'),
      playFromStart: field('boolean', 'Whether to play from the beginning of the broadcast', { default: false }),
    }, true),
  },
}
