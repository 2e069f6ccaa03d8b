/*
 * Runs the app's content client against the account services started here, with Electron replaced
 * by a fake. The one test passes a content id found on the home page through the user's list and
 * the content details to a camera's channel id, which the playback address must then contain.
 */
import { expect, test, vi } from 'vitest'
import { AdditionalStreamType } from '../../shared/f1tv/enumerations.ts'
import { PAGE_HOMEPAGE } from '../../shared/f1tv/pageIds.ts'
import { invariant } from '../../shared/invariant.ts'
import { startAccountServices } from '../../test/support/accountServices.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

// The client reads the service's address when it is loaded.
const { control } = await startAccountServices()
/**
 * Static imports would be evaluated before the await above, so these two modules are loaded
 * dynamically once the services run.
 */
const { signInWithToken } = await import('../auth/f1tv/account.ts')
const client = await import('./contentClient.ts')

test("a signed-in user finds a session, puts it on their list and gets a camera's stream", async () => {
  await signInWithToken(await control.issueToken())
  const format = 'WEB_DASH'
  const { videoContainers } = await client.getPageContent({ pageId: PAGE_HOMEPAGE, format })
  // Containers without attributes are passed over, and the first one with OBC set supplies the id.
  const contentId = videoContainers.find(({ metadata }) => metadata?.emfAttributes?.OBC)?.metadata
    ?.contentId
  invariant(contentId, 'The home page has no session')

  await client.mutateUserSelections(contentId, 'PUT', format)
  expect(await client.getUserSelections({ format })).toMatchObject({
    resultObj: { containers: [{ metadata: { contentId } }] },
  })

  const { contentDetails } = await client.getContentDetails({ contentId })
  const camera = contentDetails?.metadata?.additionalStreams?.find(
    ({ type }) => type === AdditionalStreamType.Obc,
  )
  const { playbackData } = await client.fetchPlaybackURLAndContentDetails({
    contentId,
    channelId: camera?.channelId,
    playbackFormat: format,
  })
  expect(playbackData.resultObj?.url).toContain(`/${camera?.channelId}/`)
})
