/*
 * Draws the card of one streaming service in one of three forms: ready, in need of setup, or
 * coming soon. The form is worked out once from the props and then picks the look, the action on a
 * click and the labels, so these can't contradict each other.
 */
import Box from '@mui/material/Box'
import Card from '@mui/material/Card'
import CardActionArea from '@mui/material/CardActionArea'
import CardContent from '@mui/material/CardContent'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { Label } from '../kit/Label.tsx'

interface ServiceCardProps {
  logo: ReactNode
  title: string
  description: string
  to?: string
  target?: string
  beta?: boolean
  comingSoon?: boolean
  requiresSetup?: boolean
  onSetupClick?: () => void
}

/**
 * Cards that need setup are dimmed until hovered or focused, so keyboard users see them at full
 * strength too. The keys are also the type of the form, so a new form starts here.
 */
const FORMS = {
  comingSoon: { opacity: 0.5 },
  requiresSetup: {
    opacity: 0.6,
    transition: 'opacity 150ms',
    '&:hover, &:focus-within': { opacity: 1 },
  },
  ready: {},
}

export function ServiceCard(props: ServiceCardProps) {
  const { logo, title, description, to = '/', target, beta, onSetupClick } = props
  const form = getForm(props)
  // Only a ready card becomes a link, and only then do to and target count. The others stay
  // buttons, one disabled and one that starts the setup.
  const action = {
    comingSoon: { disabled: true },
    requiresSetup: { onClick: onSetupClick },
    ready: { component: Link, to, target },
  }[form]

  // The setup label is a sibling of the card, since inside it the card's opacity would fade the
  // label as well. It ignores the pointer, so a click on it reaches the card beneath.
  return (
    <Box sx={{ position: 'relative', display: 'grid' }}>
      <Card sx={{ borderRadius: 3, ...FORMS[form] }}>
        <CardActionArea
          {...action}
          sx={{ display: 'grid', alignContent: 'start', justifyContent: 'stretch', height: '100%' }}
        >
          {logo}
          <CardContent>
            <Stack direction="row" spacing={1} sx={{ alignItems: 'center', mb: 0.5 }}>
              <Typography sx={{ fontWeight: 700 }}>{title}</Typography>
              {form === 'comingSoon' && <Label size="small">Coming soon</Label>}
              {form === 'ready' && beta && (
                <Label size="small" color="info">
                  Beta
                </Label>
              )}
            </Stack>
            <Typography variant="body2" color="textSecondary">
              {description}
            </Typography>
          </CardContent>
        </CardActionArea>
      </Card>
      {form === 'requiresSetup' && (
        <Label
          color="warning"
          sx={{
            position: 'absolute',
            top: 8,
            left: 8,
            pointerEvents: 'none',
            bgcolor: 'background.paper',
          }}
        >
          Requires setup
        </Label>
      )}
    </Box>
  )
}

function getForm({ comingSoon, requiresSetup }: ServiceCardProps): keyof typeof FORMS {
  // Checked first, so a service that is both switched off and without an account gives comingSoon,
  // and no one is asked to set up something they can't use yet.
  if (comingSoon) return 'comingSoon'
  return requiresSetup ? 'requiresSetup' : 'ready'
}
