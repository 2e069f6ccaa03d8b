/*
 * Renders a donate button that opens a menu of the donation services. `useMenu` supplies matching
 * props for the button and the menu, and each menu item is a real link built from one service
 * record.
 */
import ArrowDropDown from '@mui/icons-material/ArrowDropDown'
import Favorite from '@mui/icons-material/Favorite'
import Button from '@mui/material/Button'
import ListItemText from '@mui/material/ListItemText'
import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import Tooltip from '@mui/material/Tooltip'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { useMenu } from '../../main_window/kit/useMenu.ts'
import { DONATION_SERVICES } from './donationServices.ts'

export function DonateButton() {
  // Both sets of props belong together: spread one without the other and the button and menu are
  // no longer connected.
  const { buttonProps, menuProps } = useMenu()
  // `describeChild` makes the tooltip a description, so that "Donate" remains the button's
  // accessible name. `whiteSpace: 'normal'` lets long summaries wrap at 300 px, as menu items
  // don't wrap by default.
  return (
    <>
      <Tooltip describeChild title="Ravelton is free to use. A donation supports its developer.">
        <Button
          {...buttonProps}
          variant="contained"
          color="success"
          startIcon={<Favorite />}
          endIcon={<ArrowDropDown />}
        >
          Donate
        </Button>
      </Tooltip>
      <Menu
        {...menuProps}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      >
        {DONATION_SERVICES.map(({ name, href, summary }) => (
          <MenuItem key={href} component="a" href={href} {...opensOutside}>
            <ListItemText
              primary={name}
              secondary={summary}
              sx={{ maxWidth: 300, whiteSpace: 'normal' }}
            />
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}
