import FilterList from '@mui/icons-material/FilterList'
import Badge from '@mui/material/Badge'
import Checkbox from '@mui/material/Checkbox'
import IconButton from '@mui/material/IconButton'
import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import Tooltip from '@mui/material/Tooltip'
import { toggled } from '../../../shared/toggled.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useMenu } from '../../main_window/kit/useMenu.ts'

/** Chooses the categories that race control shows, out of those that the session has brought. */
export function CategoryFilter({ categories }: { categories: readonly string[] }) {
  const { config, updateConfig } = useConfig()
  const { buttonProps, menuProps } = useMenu()
  const chosen = config.telemetryRCMFilterTypes
  const choose = (telemetryRCMFilterTypes: string[]) => updateConfig({ telemetryRCMFilterTypes })

  return (
    <>
      <Tooltip title="Filter messages">
        <IconButton size="small" {...buttonProps}>
          <Badge color="secondary" badgeContent={chosen.length}>
            <FilterList fontSize="small" />
          </Badge>
        </IconButton>
      </Tooltip>
      <Menu {...menuProps} onClick={undefined}>
        <MenuItem dense divider disabled={chosen.length === 0} onClick={() => choose([])}>
          Show all messages
        </MenuItem>
        {[...new Set([...categories, ...chosen])].sort().map((category) => (
          <MenuItem
            key={category}
            dense
            role="menuitemcheckbox"
            aria-checked={chosen.includes(category)}
            onClick={() => choose(toggled(chosen, category))}
          >
            <Checkbox
              size="small"
              edge="start"
              tabIndex={-1}
              checked={chosen.includes(category)}
              sx={{ py: 0 }}
            />
            {nameOf(category)}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}

/** "LapTimeDeleted" gives "Lap time deleted". */
function nameOf(category: string): string {
  if (category === 'Drs') return 'DRS'
  return category.replace(/(?<=.)[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`)
}
