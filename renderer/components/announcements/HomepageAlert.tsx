/*
 * Shows the alert from the config, with optional Markdown text and link buttons, and renders
 * nothing when none is set.
 */
import Alert from '@mui/material/Alert'
import AlertTitle from '@mui/material/AlertTitle'
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { Markdown } from '../../main_window/kit/Markdown.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useImpression } from './useAnnouncement.ts'

/** What the maker has to tell everyone right now, usually through the remote configuration. */
export function HomepageAlert() {
  const { homepageAlert } = useConfig().config
  // Stays above the early return, since React needs the same hooks on each render.
  useImpression('homepage_alert')
  if (!homepageAlert) return null

  const { title, description, variant, color, actions } = homepageAlert
  // The labels serve as React keys, so the actions of one alert need different ones. A href of
  // "/settings" becomes "#/settings", while a full URL is left alone. The props for opening
  // outside are added only when `newTab` is set.
  return (
    <Alert icon={false} variant={variant} color={color} sx={{ m: 2 }}>
      <AlertTitle>{title}</AlertTitle>
      {description && <Markdown>{description}</Markdown>}
      {actions && (
        <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1, mt: 1 }}>
          {actions.map((action) => (
            <Button
              key={action.label}
              // A bare path is one of our routes, which live in the fragment.
              href={action.href.startsWith('/') ? `#${action.href}` : action.href}
              {...(action.newTab && opensOutside)}
              variant={action.variant}
              color={action.color}
              size={action.size}
            >
              {action.label}
            </Button>
          ))}
        </Stack>
      )}
    </Alert>
  )
}
