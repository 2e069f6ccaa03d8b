/*
 * Lays out the home screen's grid of service cards and works out for each whether it still needs
 * an account or is marked as coming soon. The flags come from the config and the tokens from one
 * hook per account, so the cards follow both as they change. A setup click passes the card's
 * provider to `openAccounts`, and the one dialog element in the grid serves all the cards.
 */
import Box from '@mui/material/Box'
import { PAGE_HOMEPAGE } from '../../../shared/f1tv/pageIds.ts'
import {
  AccountProvider,
  INDYCAR_SERVICE_NAME,
} from '../../components/accounts/accountDescriptors.ts'
import { useAccountsDialog } from '../../components/accounts/useAccountsDialog.tsx'
import { ServiceLogo } from '../../components/series/ServiceLogo.tsx'
import { useFIAWECPlusToken, useIndycarToken, useSubscriptionToken } from '../kit/accountTokens.ts'
import { useConfig } from '../kit/useConfig.tsx'
import { ServiceCard } from './ServiceCard.tsx'

/** One card for each service. Until its tokens are read, an account counts as set up. */
export function ServiceCards() {
  const { config } = useConfig()
  const { openAccounts, accountsDialog } = useAccountsDialog()
  // A card asks for setup only when loading has ended without a token. While `isLoading` is true
  // the test is false; after that, missing data and an empty token both count as not set up.
  const f1tv = useSubscriptionToken()
  const indycar = useIndycarToken()
  const fiawec = useFIAWECPlusToken()

  // As many columns of at least 200px as fit, stretched to fill the row. With a 16px gap, four
  // cards share one row from 4 × 200 + 3 × 16 = 848px.
  return (
    <Box
      sx={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fit, minmax(200px, 1fr))', gap: 2 }}
    >
      <ServiceCard
        logo={<ServiceLogo service="f1tv" />}
        title="F1 TV"
        description="Watch F1 with your F1 TV account"
        to={`/page/${PAGE_HOMEPAGE}`}
        requiresSetup={!f1tv.isLoading && !f1tv.data?.subscriptionToken}
        onSetupClick={() => openAccounts(AccountProvider.F1TV)}
      />
      <ServiceCard
        logo={<ServiceLogo service="indycar" aria-label={INDYCAR_SERVICE_NAME} />}
        title={INDYCAR_SERVICE_NAME}
        description={`Watch IndyCar with your ${INDYCAR_SERVICE_NAME} account`}
        to="/indycar"
        beta
        comingSoon={!config.experimentalIndycarEnabled}
        requiresSetup={!indycar.isLoading && !indycar.data?.body.access_token}
        onSetupClick={() => openAccounts(AccountProvider.INDYCAR)}
      />
      <ServiceCard
        logo={<ServiceLogo service="nascar" />}
        title="NASCAR"
        description="Use NASCAR live timing"
        to="/nascar/live-timing"
        target="_blank"
        beta
        comingSoon={!config.experimentalNascarEnabled}
      />
      <ServiceCard
        logo={<ServiceLogo service="fiawec" />}
        title="FIAWEC+"
        description="Watch FIA WEC using your FIAWEC+ account"
        to="/fiawec/plus"
        beta
        comingSoon={!config.experimentalWECEnabled}
        requiresSetup={!fiawec.isLoading && !fiawec.data?.body.access_token}
        onSetupClick={() => openAccounts(AccountProvider.FIAWEC_PLUS)}
      />
      {accountsDialog}
    </Box>
  )
}
