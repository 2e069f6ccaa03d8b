/*
 * Renders a dialog that asks for a donation and shows the donation services side by side. Each
 * column is built from one service record and links to it twice, by a large icon and by a button.
 * The dialog holds no state: the parent owns `open`, and following a link, choosing "Maybe later"
 * or dismissing the dialog all call `onClose`.
 */
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { DONATION_SERVICES } from './donationServices.ts'
import { FoldedHands, GreenHeart } from './thankYouEmoji.tsx'

/**
 * The parent must set `open` to false in `onClose`, otherwise the dialog stays on screen.
 */
export function DonateDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  // The text speaks of "two platforms", so it has to change along with the length of
  // `DONATION_SERVICES`. The drawn line is decoration and hidden from screen readers: one curve 20
  // units wide and five mirrored repeats fill the 120 units of the view box. The icon buttons need
  // their `aria-label` because they contain no text.
  return (
    <Dialog open={open} onClose={onClose} maxWidth="sm" fullWidth sx={{ textAlign: 'center' }}>
      <DialogTitle variant="h4" sx={displayHeading}>
        Support the development of Ravelton <GreenHeart />
        <FoldedHands />
      </DialogTitle>
      <DialogContent sx={{ pb: 0 }}>
        <Typography color="textSecondary">
          If you like Ravelton, please support its developer by donating or by becoming a member on
          one of the two platforms below. Thank you!
        </Typography>
        <Box
          component="svg"
          viewBox="0 0 120 12"
          aria-hidden
          sx={{ width: 120, my: 2, color: 'success.main' }}
        >
          <path
            d="M0 6q10-9 20 0t20 0 20 0 20 0 20 0 20 0"
            fill="none"
            stroke="currentColor"
            strokeWidth="2"
          />
        </Box>
        <Typography variant="h5">Choose how you want to support:</Typography>
        <Stack direction="row" spacing={2} sx={{ mt: 1 }}>
          {DONATION_SERVICES.map(({ name, href, Icon, frequencies, paymentMethods }) => (
            <Stack key={href} spacing={1} sx={{ flex: 1, alignItems: 'center' }}>
              <IconButton href={href} {...opensOutside} onClick={onClose} aria-label={name}>
                <Icon color="success" sx={{ fontSize: 44 }} />
              </IconButton>
              <Typography variant="h5">{name}</Typography>
              <Typography color="textSecondary">{frequencies}</Typography>
              <Button
                href={href}
                {...opensOutside}
                onClick={onClose}
                variant="contained"
                color="success"
                size="large"
                fullWidth
              >
                Donate via {name}
              </Button>
              <Typography variant="body2" color="textSecondary">
                {paymentMethods}
              </Typography>
            </Stack>
          ))}
        </Stack>
      </DialogContent>
      <DialogActions sx={{ justifyContent: 'center', p: 2 }}>
        <Button color="inherit" onClick={onClose}>
          Maybe later
        </Button>
      </DialogActions>
    </Dialog>
  )
}
