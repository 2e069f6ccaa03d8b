/*
 * Two kinds of deep link can change the stored configuration: one carries a patch of settings, the
 * other a single live timing layout. Both get their JSON record through the same wrapper, show its
 * content in a dialog, and write to the store only once the user has confirmed. Whatever throws on
 * the way, from parsing to the write itself, ends in that wrapper as one log entry and one error
 * box, so the handlers refuse input simply by throwing.
 */
import { mayLinkSet } from '../../shared/config/linkableSettings.ts'
import { getNextLayoutId, type LiveTimingLayout } from '../../shared/config/liveTimingLayouts.ts'
import { isSettingKey } from '../../shared/config/settingKinds.ts'
import { isDeepEqual, isRecord, parseJson } from '../../shared/records.ts'
import { redactReportFields } from '../../shared/redaction/redactReport.ts'
import { redactValue } from '../../shared/redaction/redactValue.ts'
import { globalConfig, updateConfig } from '../config/store.ts'
import { showError } from '../windows/messageBox.ts'
import { confirm, readText } from './confirm.ts'

const APPLY = 'Apply config changes'
const PATCH_QUESTION = 'Do you want to apply config changes?'
const COLUMN_LISTS = ['tableColumns', 'indycarTableColumns', 'fiawecTableColumns']

export function handlePatchConfig(link: URL): Promise<void> {
  return withLinkedRecord(link, 'config', async (patch) => {
    console.info('handlePatchConfig', redactReportFields(patch))
    // One key that links may not set rejects the whole patch before a dialog opens, so nothing is
    // applied in part.
    const refused = Object.keys(patch).find((key) => !mayLinkSet(key))
    if (refused) throw new Error(`A link may not set "${refused}"`)

    // The link may word the title and the message, but the list of changes, the patch itself and
    // the button's label stay out of its hands.
    const title = readText(link, 'customTitle') || PATCH_QUESTION
    const paragraphs = [
      listChanges(patch),
      readText(link, 'customDetail'),
      'Config patch:',
      toText(patch),
    ]
    const isConfirmed = await confirm({
      title,
      message: readText(link, 'customMessage') || title,
      detail: paragraphs.filter(Boolean).join('\n\n'),
      confirmLabel: APPLY,
    })
    if (isConfirmed) await updateConfig(patch)
  })
}

export function handleAddLiveTimingLayout(link: URL): Promise<void> {
  return withLinkedRecord(link, 'layout', async (layout) => {
    console.info('handleAddLiveTimingConfig', redactValue(layout))
    if (!isLayout(layout)) throw new Error('The layout has no type, or columns that are no list')
    const isConfirmed = await confirm({
      title: 'Add live timing layout',
      message: 'Do you want to add this live timing layout?',
      detail: `Layout:\n\n${toText(layout)}`,
      confirmLabel: APPLY,
    })
    if (!isConfirmed) return

    // Read only after the dialog has closed, so that a layout added meanwhile is neither dropped
    // nor given the same id.
    const layouts = globalConfig.liveTimingLayouts ?? []
    const id = getNextLayoutId(layouts)
    // `id` comes last in the spread and so replaces any id that the link brought along.
    await updateConfig({ liveTimingLayouts: [...layouts, { ...layout, id }] })
  })
}

/** Works on the JSON record in a query parameter, and tells the user of whatever goes wrong. */
async function withLinkedRecord(
  link: URL,
  parameter: string,
  work: (record: object) => Promise<void>,
): Promise<void> {
  try {
    // A missing parameter counts as an empty record: a patch then lists "none" as its changes,
    // while a layout fails for want of a type.
    const value = parseJson(link.searchParams.get(parameter) ?? '{}')
    if (value === null) return
    if (!isRecord(value)) throw new Error(`"${parameter}" is no JSON record`)
    await work(value)
  } catch (error) {
    console.error('[deep-link] invalid config:', error)
    showError('Error', 'Invalid config')
  }
}

/** Unknown keys have no effect, and are left out so that they can't pad the list. */
function listChanges(patch: object): string {
  // With `{"pad":0,"openPlayerLimit":2}` and another limit in force, only `openPlayerLimit` is
  // listed, since `pad` is no setting.
  const keys = Object.entries(patch)
    .filter(([key, value]) => isSettingKey(key) && !isDeepEqual(value, globalConfig[key]))
    .map(([key]) => key)
  return `Settings that change: ${keys.join(', ') || 'none'}`
}

/**
 * Columns may be absent, but not something other than a list. Their entries and all other fields
 * pass unchecked.
 */
function isLayout(value: unknown): value is LiveTimingLayout {
  return (
    isRecord(value) &&
    typeof value.type === 'string' &&
    value.type !== '' &&
    COLUMN_LISTS.every((list) => value[list] === undefined || Array.isArray(value[list]))
  )
}

function toText(record: object): string {
  return JSON.stringify(record, null, 2)
}
