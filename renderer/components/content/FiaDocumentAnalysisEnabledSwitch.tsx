/*
 * Ties a switch to the `fiaDocumentAnalysisEnabled` setting and passes the caller's props on.
 */
import type { SwitchProps } from '@mui/material/Switch'
import { ConfigKeySwitch } from '../../main_window/kit/ConfigKeySwitch.tsx'

export function FiaDocumentAnalysisEnabledSwitch(props: SwitchProps) {
  return <ConfigKeySwitch configKey="fiaDocumentAnalysisEnabled" {...props} />
}
