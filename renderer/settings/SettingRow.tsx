/*
 * Renders one setting as a row with its title, description and editor, and marks after the title.
 * The title is split so that its last word and the marks share an unbreakable span, and text is
 * highlighted for a search. `SettingMarks` compares the setting's keys with the defaults, which
 * decides whether the row offers a reset, and in development it can also offer a link that carries
 * the current values. The editor takes its accessible name from a hidden plain-text copy of the
 * title.
 */
import LinkIcon from '@mui/icons-material/Link'
import RestartAlt from '@mui/icons-material/RestartAlt'
import IconButton, { type IconButtonProps } from '@mui/material/IconButton'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { memo, type ReactNode, useId } from 'react'
import { mayLinkSet } from '../../shared/config/linkableSettings.ts'
import { pickKeys } from '../../shared/records.ts'
import { FieldLabelContext } from '../main_window/kit/fields.ts'
import { shortLink } from '../main_window/kit/makerLinks.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { useCopy } from '../main_window/kit/useCopy.ts'
import { changedConfigKeys, useSettingsDefaults } from './engine/defaults.tsx'
import { type SettingDefinition, settingRowId } from './engine/nodes.ts'
import { useResetSettings } from './engine/reset.tsx'
import { nodePlainText } from './engine/search.ts'
import { ChangedDot, ExperimentalBadge, HighlightedText } from './marks.tsx'

interface SettingRowProps {
  setting: SettingDefinition
  highlightWords?: readonly string[]
}

// One style for the whole row, because a search can show a hundred rows at once.
const Row = styled('div')(({ theme: { palette, spacing, typography } }) => ({
  display: 'flex',
  alignItems: 'center',
  gap: spacing(3),
  padding: spacing(1.5, 2),
  scrollMarginTop: spacing(2),
  '&:not(:last-child)': { borderBottom: `1px solid ${palette.divider}` },
  '& > .text': { flex: 1, minWidth: 0, overflowWrap: 'anywhere' },
  '& .title': { ...typography.body1, fontWeight: 700 },
  '& .title-end': { whiteSpace: 'nowrap' },
  '& .marks': {
    display: 'inline-flex',
    alignItems: 'center',
    gap: spacing(1),
    height: '1lh',
    marginLeft: spacing(1),
    verticalAlign: 'top',
  },
  '& .description': {
    ...typography.body1,
    fontSize: 13,
    maxWidth: '100ch',
    color: palette.text.secondary,
  },
  '& kbd': { margin: 0, lineHeight: 1.1 },
  '& > .editor': {
    display: 'flex',
    flex: 'none',
    justifyContent: 'flex-end',
    maxWidth: 'min(320px, 50%)',
    '& > *': { maxWidth: '100%' },
  },
  '@container settings-block (max-width: 600px)': {
    flexDirection: 'column',
    alignItems: 'stretch',
    gap: spacing(1),
    '& > .editor': { justifyContent: 'flex-start', maxWidth: 'none' },
    // The switch's track lines up with the text above it.
    '& > .editor > .MuiSwitch-root': { margin: spacing(-0.75, 0, -0.75, -1.25) },
  },
}))

/**
 * `memo` compares props by identity, so a caller has to pass the same `highlightWords` array again
 * for the row to skip a render.
 */
export const SettingRow = memo(function SettingRow({ setting, highlightWords }: SettingRowProps) {
  // Ties the editor to the hidden title below. `FieldLabelContext` hands the id down, so the input
  // needs no label prop of its own.
  const labelId = useId()
  const [titleStart, titleEnd] = splitOffLastWord(setting.title)
  // Only plain strings can be searched for words. A title or description made of elements is shown
  // as it is.
  const highlighted = (content: ReactNode) =>
    typeof content === 'string' ? (
      <HighlightedText text={content} words={highlightWords} />
    ) : (
      content
    )

  return (
    <Row id={settingRowId(setting.id)}>
      <div className="text">
        <div className="title">
          {highlighted(titleStart)}
          <span className="title-end">
            {highlighted(titleEnd)}
            <SettingMarks setting={setting} />
          </span>
        </div>
        <div className="description">{highlighted(setting.description)}</div>
      </div>
      {setting.input && (
        <div className="editor">
          <FieldLabelContext value={labelId}>{setting.input}</FieldLabelContext>
        </div>
      )}
      {/* This names the editor. The visible title would bring its marks into the name. */}
      <span id={labelId} hidden>
        {nodePlainText(setting.title)}
      </span>
    </Row>
  )
})

/**
 * Reads the config itself, and so renders again when the config changes even though the memoized
 * row around it gets the same props.
 */
function SettingMarks({ setting }: { setting: SettingDefinition }) {
  const { config } = useConfig()
  // Holds only those of the setting's keys that differ from their defaults, and the reset is
  // limited to them.
  const changedKeys = changedConfigKeys([setting], config, useSettingsDefaults())
  const reset = useResetSettings()
  const copy = useCopy()
  const isChanged = changedKeys.length > 0
  const isDevelopment = config.environment === 'development'
  // This has to stay below the hooks, which must run in the same order on every render. Returning
  // null also spares an ordinary row the empty span and its margin.
  if (!setting.experimental && !isChanged && !isDevelopment) return null

  function copyLink(): void {
    // The link carries the current value of each of the setting's keys, changed or not.
    // `URLSearchParams` escapes the JSON, whose quotes and braces don't belong in a query as they
    // are. The button appears only if `mayLinkSet` accepts every key, so a link never covers just
    // a part of the setting.
    const query = new URLSearchParams({
      config: JSON.stringify(pickKeys(config, setting.configKeys)),
    })
    copy(`${shortLink('/go/app/config/patch')}?${query}`)
  }

  return (
    <span className="marks">
      {setting.experimental && <ExperimentalBadge />}
      {isChanged && (
        <>
          <ChangedDot title="Changed from default" />
          <MarkButton
            title="Reset to default"
            onClick={() =>
              void reset(changedKeys, `${nodePlainText(setting.title)} is back to its default`)
            }
          >
            <RestartAlt fontSize="inherit" />
          </MarkButton>
        </>
      )}
      {isDevelopment && setting.configKeys.every(mayLinkSet) && (
        <MarkButton title="Copy link" onClick={copyLink}>
          <LinkIcon fontSize="inherit" />
        </MarkButton>
      )}
    </span>
  )
}

/**
 * The title goes to the tooltip, which also uses it as the accessible name of a button that shows
 * only an icon. The other props are spread last, so a caller's `size` or `sx` replaces the one
 * given here.
 */
function MarkButton({ title, ...props }: IconButtonProps & { title: string }) {
  return (
    <Tooltip title={title} disableInteractive>
      <IconButton size="small" sx={{ mx: -0.5 }} {...props} />
    </Tooltip>
  )
}

/** The last word stays on one line with the marks, so that they never wrap alone. */
function splitOffLastWord(title: ReactNode): [start: string, end: ReactNode] {
  // A title of one word has no blank and gives -1, and so does one made of elements. Both go whole
  // into the end part, next to the marks.
  const lastBlank = typeof title === 'string' ? title.lastIndexOf(' ') : -1
  if (typeof title !== 'string' || lastBlank <= 0) return ['', title]
  // The blank stays with the start: "Show live timing" gives "Show live " and "timing". Without it
  // the two parts would run together on screen.
  return [title.slice(0, lastBlank + 1), title.slice(lastBlank + 1)]
}
