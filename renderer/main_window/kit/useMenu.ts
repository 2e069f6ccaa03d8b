import { type MouseEvent, useState } from 'react'

/** The props of a button and of the menu that it opens. Any click in the menu closes it. */
export function useMenu() {
  const [anchorEl, setAnchorEl] = useState<HTMLElement | null>(null)
  const open = anchorEl !== null
  const close = () => setAnchorEl(null)

  return {
    buttonProps: {
      'aria-haspopup': true,
      'aria-expanded': open,
      onClick: (event: MouseEvent<HTMLElement>) => setAnchorEl(event.currentTarget),
    },
    menuProps: { anchorEl, open, onClose: close, onClick: close },
  }
}
