/*
 * A button with a badge that opens a menu of tickable options. The component keeps no selection of
 * its own: a click computes the next one from `chosen` and hands it to `onChange`, and the ticks
 * move once the caller passes it back.
 */
import FilterList from '@mui/icons-material/FilterList'
import Badge from '@mui/material/Badge'
import Checkbox from '@mui/material/Checkbox'
import IconButton from '@mui/material/IconButton'
import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import Tooltip from '@mui/material/Tooltip'
import { toggled } from '../../../shared/toggled.ts'
import { useMenu } from './useMenu.ts'

interface FilterMenuProps {
  readonly title: string
  /** The text of the item that clears the choice. */
  readonly showAllLabel: string
  readonly options: readonly string[]
  /** Nothing chosen means that nothing is filtered out. */
  readonly chosen: readonly string[]
  /**
   * Used for the order as well as the text, so it is called many times per render and should be
   * cheap.
   */
  readonly getLabel: (option: string) => string
  /**
   * Receives the whole new selection, not just the option that changed. Clearing sends an empty
   * array.
   */
  readonly onChange: (chosen: string[]) => void
}

/** A button whose menu ticks what a list shows. A chosen option is offered even if `options` lack it. */
export function FilterMenu(props: FilterMenuProps) {
  const { chosen, getLabel, onChange } = props
  const { buttonProps, menuProps } = useMenu()
  // The set drops duplicates, and the spread makes a new array, so sorting leaves the props
  // untouched. With options b and a, and c and a chosen, the menu lists a, b, c if the labels
  // equal the values.
  const options = [...new Set([...props.options, ...chosen])].sort((a, b) =>
    getLabel(a).localeCompare(getLabel(b)),
  )

  // `onClick={undefined}` must follow the spread to cancel a click handler from `menuProps`. The
  // checkbox has no handler either: its click bubbles up to the menu item, which does the
  // toggling.
  return (
    <>
      <Tooltip title={props.title}>
        <IconButton size="small" {...buttonProps}>
          <Badge color="secondary" badgeContent={chosen.length}>
            <FilterList fontSize="small" />
          </Badge>
        </IconButton>
      </Tooltip>
      <Menu {...menuProps} onClick={undefined}>
        <MenuItem dense divider disabled={chosen.length === 0} onClick={() => onChange([])}>
          {props.showAllLabel}
        </MenuItem>
        {options.map((option) => (
          <MenuItem
            key={option}
            dense
            role="menuitemcheckbox"
            aria-checked={chosen.includes(option)}
            onClick={() => onChange(toggled(chosen, option))}
          >
            <Checkbox
              size="small"
              edge="start"
              tabIndex={-1}
              checked={chosen.includes(option)}
              sx={{ py: 0 }}
            />
            {getLabel(option)}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}
