/*
 * Renders a button that opens the log folder, with a tooltip that names the folder and its
 * retention once that information has arrived.
 */
import Folder from '@mui/icons-material/FolderTwoTone'
import Button from '@mui/material/Button'
import Tooltip from '@mui/material/Tooltip'
import useSWRImmutable from 'swr/immutable'
import { useNotifications } from '../main_window/kit/notifications.tsx'

export function ShowLogFilesButton() {
  const { enqueue } = useNotifications()
  // The immutable hook doesn't read again on focus or reconnect. With retries off too, a failed
  // read leaves `folder` undefined, so the general tooltip stays and the button still works.
  const { data: folder } = useSWRImmutable('logFolderInfo', () => window.f1rv.logs.getInfo(), {
    shouldRetryOnError: false,
  })
  const tooltip = folder
    ? `Ravelton keeps ${folder.retentionDays} days of logs in ${folder.directory}`
    : 'Opens the folder Ravelton writes its log files to'

  function reveal(): void {
    window.f1rv.logs
      .reveal()
      .catch(() => enqueue("Couldn't open the log folder", { variant: 'error' }))
  }

  return (
    <Tooltip describeChild title={tooltip}>
      <Button variant="outlined" size="small" color="info" startIcon={<Folder />} onClick={reveal}>
        Show log files
      </Button>
    </Tooltip>
  )
}
