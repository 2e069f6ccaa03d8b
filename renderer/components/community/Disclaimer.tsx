/*
 * Renders the legal notice as a footer with a button that hides it. The button writes
 * `hideDisclaimer` to the config, and the component draws nothing while that setting is on. No
 * local state is involved, so the choice lasts as long as the config keeps it.
 */
import Close from '@mui/icons-material/Close'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

/**
 * Each text is also the React key of its paragraph, so no two entries may be identical.
 */
const PARAGRAPHS = [
  'Ravelton is unofficial and is not associated in any way with the Formula 1 companies. F1, FORMULA ONE, FORMULA 1, GRAND PRIX and related marks are trade marks of Formula One Licensing B.V. Ravelton requires a paid F1 TV subscription and does not help to circumvent any content protection or limitation of that service. It is a non-commercial application made by fans, and data is used for non-commercial fair use.',
  'All product and company names are trade marks or registered trade marks of their holders. Their use implies no affiliation with them and no endorsement by them.',
  'Product names, logos, brands and other marks shown in Ravelton are the property of their holders, who are not affiliated with Ravelton or its contributors and do not sponsor or endorse it.',
  'Content accessed through Ravelton, including pictures, audio, video, text, timing and telemetry, may be protected by intellectual-property rights. You must make sure that you have the rights you need, you are solely responsible for how you use that content, and you may not use it commercially without written approval of the rights holders, who may include the maker of Ravelton. The maker is not responsible for misuse and may revoke or block access to content at any time.',
]

export function Disclaimer() {
  const { config, updateConfig } = useConfig()
  // This return must stay below the hook call, because hooks have to run in the same order on
  // every render.
  if (config.hideDisclaimer) return null

  // `position: relative` makes the footer the anchor of the absolutely placed close button, and
  // the wider right padding (`pr: 8`) keeps the paragraphs from running beneath it.
  return (
    <Stack
      component="footer"
      sx={{ position: 'relative', gap: 1, p: 2, pr: 8, bgcolor: 'rgba(255, 255, 255, 0.1)' }}
    >
      <Tooltip
        placement="left"
        title="Hide disclaimer (you can always go to Settings to change the disclaimer visibility)"
      >
        <IconButton
          size="small"
          onClick={() => updateConfig({ hideDisclaimer: true })}
          sx={{ position: 'absolute', top: 12, right: 12 }}
        >
          <Close fontSize="small" />
        </IconButton>
      </Tooltip>
      {PARAGRAPHS.map((paragraph) => (
        <Typography key={paragraph} variant="body2" color="textDisabled">
          {paragraph}
        </Typography>
      ))}
    </Stack>
  )
}
