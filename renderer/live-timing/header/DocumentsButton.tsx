/*
 * A header button that opens a popover with the document list of one season. `usePopover` supplies
 * the props of both the button and the popover, which ties them together, and the list's code
 * comes through a dynamic import with a loading indicator in its place meanwhile.
 */
import DescriptionOutlined from '@mui/icons-material/DescriptionOutlined'
import IconButton from '@mui/material/IconButton'
import Popover from '@mui/material/Popover'
import Tooltip from '@mui/material/Tooltip'
import { memo } from 'react'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { LoadingIndicator } from '../../main_window/kit/LoadingIndicator.tsx'
import { usePopover } from '../../main_window/kit/useMenu.ts'

const FIADocumentList = codeGroup(
  () => import('../../components/fiaDocuments/FIADocumentList.tsx'),
  { loading: <LoadingIndicator /> },
)('FIADocumentList')

/** Shows the season's official documents in a popover. Nothing loads until it is opened. */
export const DocumentsButton = memo(function DocumentsButton({ season }: { season?: string }) {
  const { buttonProps, popoverProps } = usePopover()
  return (
    <>
      <Tooltip title="FIA Documents">
        <IconButton {...buttonProps} sx={{ mx: -1 }}>
          <DescriptionOutlined />
        </IconButton>
      </Tooltip>
      <Popover {...popoverProps} slotProps={{ paper: { sx: { width: 600, height: 700 } } }}>
        <ErrorBoundary>
          <FIADocumentList season={season} series="f1" disablePadding />
        </ErrorBoundary>
      </Popover>
    </>
  )
})
