/*
 * Describes the setups file as a JSON schema, built up from small parts: bounds go into displays
 * and windows, those into a setup, and a list of setups into the root.
 */
import { JSON_SCHEMA_DRAFT_07 } from '../../shared/jsonSchema.ts'

const TEXT = { type: 'string' }
const NUMBER = { type: 'number' }
const BOOLEAN = { type: 'boolean' }
const DATE_TIME = { type: 'string', format: 'date-time' }
/**
 * Must agree with the version that is written to the file and into each snapshot.
 */
const VERSION = { const: 1 }

const listOf = (items: object) => ({ type: 'array', items })
/**
 * Whatever is listed is also required, so a new field here makes files without it invalid in the
 * editor.
 */
const record = (properties: object) => ({
  type: 'object',
  required: Object.keys(properties),
  properties,
})

const BOUNDS = record({ x: NUMBER, y: NUMBER, width: NUMBER, height: NUMBER })

const DISPLAY = record({
  id: NUMBER,
  label: TEXT,
  colorDepth: NUMBER,
  bounds: BOUNDS,
  workArea: BOUNDS,
  scaleFactor: NUMBER,
  displayFrequency: NUMBER,
  rotation: NUMBER,
  touchSupport: TEXT,
})

const WINDOW = record({
  id: NUMBER,
  type: { ...TEXT, description: 'The kind of window, such as "f1tv.player"' },
  state: { description: "Whatever the window's page has chosen to save" },
  windowState: record({
    bounds: BOUNDS,
    isMaximized: BOOLEAN,
    isFullScreen: BOOLEAN,
    isAlwaysOnTop: BOOLEAN,
    displayId: NUMBER,
    maintainAspectRatio: BOOLEAN,
  }),
})

const SETUP = record({
  id: { ...TEXT, description: 'A UUID' },
  name: TEXT,
  insertedAt: DATE_TIME,
  updatedAt: DATE_TIME,
  displays: listOf(DISPLAY),
  windows: listOf(WINDOW),
  version: VERSION,
})

/**
 * Other properties aren't forbidden, so the $schema key of the file itself passes.
 */
export const setupsSchema = {
  $schema: JSON_SCHEMA_DRAFT_07,
  $comment: "This helps the user's editor. The application doesn't check the file against it.",
  title: 'Setups',
  ...record({ version: VERSION, setups: listOf(SETUP) }),
}
