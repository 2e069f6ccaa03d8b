/*
 * Renders the settings button of a telemetry comparison and the menu behind it. The menu keeps no
 * copy of the settings: each row shows what `settings` says and reports a change as a partial
 * object through `onChange`, which the owner has to merge. Graph rows can be switched and dragged
 * independently, and a row that can't be switched points to a note giving the reason.
 */
import RestartAlt from '@mui/icons-material/RestartAlt'
import Tune from '@mui/icons-material/Tune'
import Box from '@mui/material/Box'
import Checkbox from '@mui/material/Checkbox'
import Divider from '@mui/material/Divider'
import IconButton from '@mui/material/IconButton'
import ListSubheader from '@mui/material/ListSubheader'
import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import Radio from '@mui/material/Radio'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import type { ComponentProps, PropsWithChildren, SyntheticEvent } from 'react'
import { memo } from 'react'
import { DragHandle, SortableList, useSortableItem } from '../../main_window/kit/SortableList.tsx'
import { usePopover } from '../../main_window/kit/useMenu.ts'
import type { CurrentLapSwitch } from './lapVocabulary.ts'
import { CURRENT_LAP_SWITCH_LABELS, CURRENT_LAP_SWITCH_POINTS } from './lapVocabulary.ts'
import type { TelemetryPanelKey, UnavailablePanels } from './panels.ts'
import {
  availablePanels,
  isDefaultPanelOrder,
  isLastVisiblePanel,
  orderedPanels,
  togglePanelVisibility,
  visiblePanels,
} from './panels.ts'

/** What the user can choose about one comparison window. */
export interface ViewSettings {
  /**
   * Holds only what the user has switched off. Panels that lack data are tracked apart, in
   * `unavailable`, so the choice survives while a panel can't be shown.
   */
  readonly hiddenPanels: readonly string[]
  /**
   * An empty list stands for the default order; that is what "Reset order" writes.
   */
  readonly panelOrder: readonly string[]
  readonly axisValuesInGutter: boolean
  readonly currentLapSwitch: CurrentLapSwitch
  readonly currentLapWaitForBoth: boolean
}

interface ChartSettingsMenuProps {
  readonly settings: ViewSettings
  readonly unavailable: UnavailablePanels
  readonly onChange: (change: Partial<ViewSettings>) => void
}

/**
 * Links the locked row's `aria-describedby` to the note below the list, so both have to use the
 * same id.
 */
const LOCK_NOTE_ID = 'telemetry-panel-menu-lock-note'
/**
 * Turns the checkbox or radio into a mere picture. The menu item around it carries the role, the
 * checked state and the click, so the mark must not take focus, catch the pointer or be read out a
 * second time.
 */
const MARK_PROPS = {
  size: 'small',
  edge: 'start',
  tabIndex: -1,
  disableRipple: true,
  'aria-hidden': true,
  sx: { py: 0, pointerEvents: 'none' },
} as const

/**
 * Memoised, so it helps only if the caller keeps `settings`, `unavailable` and `onChange` the same
 * objects between renders.
 */
export const ChartSettingsMenu = memo(function ChartSettingsMenu(props: ChartSettingsMenuProps) {
  const { buttonProps, popoverProps } = usePopover()
  const { settings, onChange } = props
  return (
    <>
      <Tooltip title="Chart settings">
        <IconButton size="small" {...buttonProps}>
          <Tune fontSize="small" />
        </IconButton>
      </Tooltip>
      <Menu {...popoverProps}>
        <PanelRows {...props} />
        <Divider />
        <CheckMenuItem
          label="Axis values beside the graphs"
          checked={settings.axisValuesInGutter}
          onChange={(axisValuesInGutter) => onChange({ axisValuesInGutter })}
        />
        <Divider />
        <ListSubheader disableSticky sx={{ lineHeight: 2, bgcolor: 'transparent' }}>
          Current lap moves on
        </ListSubheader>
        {CURRENT_LAP_SWITCH_POINTS.map((point) => (
          <RadioMenuItem
            key={point}
            label={CURRENT_LAP_SWITCH_LABELS[point]}
            checked={point === settings.currentLapSwitch}
            onSelect={() => onChange({ currentLapSwitch: point })}
          />
        ))}
        <CheckMenuItem
          label="Wait until both cars are on the new lap"
          checked={settings.currentLapWaitForBoth}
          onChange={(currentLapWaitForBoth) => onChange({ currentLapWaitForBoth })}
        />
      </Menu>
    </>
  )
})

function PanelRows({ settings, unavailable, onChange }: ChartSettingsMenuProps) {
  const { hiddenPanels, panelOrder } = settings
  const panels = orderedPanels(panelOrder)
  // The panels really on screen: not hidden by the user and not lacking data. With one panel
  // hidden and one unavailable out of three, a single one is left, and its row gets locked.
  const shown = availablePanels(visiblePanels(hiddenPanels), unavailable.keys())
  // The result does two jobs: it names the note that describes the row, and its mere presence
  // disables the row. Undefined means that the panel can be switched freely.
  const noteIdOf = (key: TelemetryPanelKey) => {
    if (isLastVisiblePanel(shown, key)) return LOCK_NOTE_ID
    return unavailable.has(key) ? `telemetry-panel-menu-${key}-note` : undefined
  }

  // A tick reflects `shown`, yet a toggle edits `hiddenPanels`, so an unavailable panel is
  // unticked without being recorded as hidden. Dragging stores the keys of the full list,
  // including panels that aren't shown at the moment.
  return (
    <>
      <SortableList
        items={panels}
        getId={({ key }) => key}
        onReorder={(sorted) => onChange({ panelOrder: sorted.map(({ key }) => key) })}
      >
        {({ key, label }) => (
          <SortablePanelMenuItem
            panelKey={key}
            label={label}
            checked={shown.has(key)}
            disabledBy={noteIdOf(key)}
            onChange={(isVisible) =>
              onChange({ hiddenPanels: togglePanelVisibility(hiddenPanels, key, isVisible) })
            }
          />
        )}
      </SortableList>
      {shown.size === 1 && <MenuNote id={LOCK_NOTE_ID}>One graph has to stay.</MenuNote>}
      {panels
        .filter(({ key }) => unavailable.has(key))
        .map(({ key, label }) => (
          <MenuNote key={key} id={noteIdOf(key)}>
            {label}: {unavailable.get(key)}
          </MenuNote>
        ))}
      {!isDefaultPanelOrder(panelOrder) && (
        <MenuItem dense onClick={() => onChange({ panelOrder: [] })}>
          <RestartAlt fontSize="small" sx={{ mr: 0.75, ml: -0.25 }} />
          Reset order
        </MenuItem>
      )}
      <MenuNote color="textDisabled">Drag a handle to reorder the graphs</MenuNote>
    </>
  )
}

/**
 * `onChange` is left out of the inherited props because the menu item's own version takes a DOM
 * event, while this one gets the new checked state.
 */
interface CheckMenuItemProps extends Omit<ComponentProps<typeof MenuItem>, 'onChange'> {
  readonly label: string
  readonly checked: boolean
  readonly onChange: (checked: boolean) => void
}

/**
 * The remaining props are spread last, so an `onClick` among them would replace the toggle.
 * Children land after the label, which is where the sortable row puts its handle.
 */
function CheckMenuItem({ label, checked, onChange, children, ...item }: CheckMenuItemProps) {
  return (
    <MenuItem
      dense
      role="menuitemcheckbox"
      aria-checked={checked}
      onClick={() => onChange(!checked)}
      {...item}
    >
      <Checkbox {...MARK_PROPS} checked={checked} />
      {label}
      {children}
    </MenuItem>
  )
}

function RadioMenuItem(props: { label: string; checked: boolean; onSelect: () => void }) {
  return (
    <MenuItem dense role="menuitemradio" aria-checked={props.checked} onClick={props.onSelect}>
      <Radio {...MARK_PROPS} checked={props.checked} />
      {props.label}
    </MenuItem>
  )
}

interface SortablePanelMenuItemProps extends CheckMenuItemProps {
  /**
   * Must equal what `getId` returns for the same item in the `SortableList`, since the row
   * registers itself under this key.
   */
  readonly panelKey: TelemetryPanelKey
  /** The id of the note that says why the row is disabled. */
  readonly disabledBy?: string
}

function SortablePanelMenuItem({ panelKey, disabledBy, ...item }: SortablePanelMenuItemProps) {
  const { itemProps, handleProps } = useSortableItem(panelKey)
  // Keeps a press or click on the handle from reaching the menu item, where it would toggle the
  // panel. The handle sits inside the element with these listeners, so its own handlers run before
  // the event is stopped. That element also restores `pointerEvents`, which a disabled menu item
  // turns off for its content.
  const keepFromRow = (event: SyntheticEvent) => event.stopPropagation()
  return (
    <CheckMenuItem {...item} {...itemProps} disabled={!!disabledBy} aria-describedby={disabledBy}>
      {/* A panel that can't be switched can still be moved. */}
      <Box
        component="span"
        sx={{ ml: 'auto', my: -0.5, color: 'text.secondary', pointerEvents: 'auto' }}
        onPointerDown={keepFromRow}
        onMouseDown={keepFromRow}
        onClick={keepFromRow}
      >
        <DragHandle {...handleProps} color="inherit" tabIndex={-1} aria-hidden />
      </Box>
    </CheckMenuItem>
  )
}

/**
 * A list item with no role, because it sits among menu items without being one. Props are spread
 * last, so a given `color` replaces the secondary text colour.
 */
function MenuNote(props: PropsWithChildren<{ id?: string; color?: string }>) {
  return (
    <Typography
      component="li"
      role="none"
      variant="caption"
      color="textSecondary"
      sx={{ px: 2, py: 0.5 }}
      {...props}
    />
  )
}
