/*
 * Builds the privacy section on request for a given platform, because one of its rows belongs to
 * Linux alone. The consent and secret store choices do not vary, so they stay module constants
 * shared by every call.
 */
import ShieldOutlined from '@mui/icons-material/ShieldOutlined'
import { AnalyticsConsent } from '../../../shared/config/enumerations.ts'
import { ExternalLink } from '../../main_window/kit/ExternalLink.tsx'
import { websiteLink } from '../../main_window/kit/makerLinks.ts'
import { RichChoiceList } from '../editors/choices.tsx'
import { SecretStorageStatusLine } from '../editors/SecretStorageStatusLine.tsx'
import type { SettingsSection } from '../engine/nodes.ts'
import { choiceRow, row } from './rows.tsx'

/**
 * The pending entry gives the undecided state a label to display, but `disabled` marks it as not
 * selectable, so a user can move to sharing or not sharing and is not offered a way back to
 * undecided.
 */
const ANALYTICS_CONSENT_OPTIONS = [
  {
    value: AnalyticsConsent.PENDING,
    label: 'Not chosen',
    longLabel: 'Choose your preference',
    disabled: true,
  },
  { value: AnalyticsConsent.GRANTED, label: 'Share', longLabel: 'Share analytics with Ravelton' },
  {
    value: AnalyticsConsent.DENIED,
    label: "Don't share",
    longLabel: "Don't share analytics with Ravelton",
  },
] as const

/**
 * Apart from 'auto', the values are the backend names Chromium's password-store switch accepts on
 * Linux, so they must keep this exact spelling; only the labels are free to change.
 */
const LINUX_SECRET_STORE_OPTIONS = [
  { value: 'auto', label: 'Automatic (match my desktop)' },
  { value: 'gnome-libsecret', label: 'GNOME keyring (libsecret)' },
  { value: 'kwallet6', label: 'KWallet 6 (Plasma 6)' },
  { value: 'kwallet5', label: 'KWallet 5 (Plasma 5)' },
  { value: 'kwallet', label: 'KWallet 4' },
  { value: 'basic', label: 'None (store sign-ins unencrypted)' },
] as const

/**
 * Expects Node's spelling of the platform name. The comparison is exact, so 'Linux' with a capital
 * would be treated like any other system and leave the secret storage row out.
 */
export function privacySection(platform: string): SettingsSection {
  // Each call returns a new object with new JSX. Spreading a conditional array adds the row
  // without leaving a false or undefined entry behind: 'linux' gives two settings, 'darwin'
  // spreads an empty array and gives one. The storage status line sits in the description because
  // choiceRow takes options rather than an input of its own.
  return {
    id: 'privacy',
    title: 'Privacy',
    description: 'Analytics and how your data is stored',
    icon: <ShieldOutlined fontSize="small" />,
    settings: [
      row({
        id: 'analytics',
        title: 'Analytics consent',
        description: (
          <>
            Ravelton uses anonymous analytics and usage statistics to help improve the app. If you
            don't want to share this data, you can disable it here.{' '}
            <ExternalLink href={websiteLink('/docs/privacy/app-analytics')}>
              Learn more about app analytics
            </ExternalLink>
          </>
        ),
        keywords: ['tracking', 'usage data', 'opt out'],
        configKeys: ['analyticsConsent'],
        input: <RichChoiceList configKey="analyticsConsent" options={ANALYTICS_CONSENT_OPTIONS} />,
      }),
      ...(platform === 'linux'
        ? [
            choiceRow('linuxSecretStore', LINUX_SECRET_STORE_OPTIONS, {
              id: 'secret-storage',
              title: 'Secret storage',
              description: (
                <>
                  Your saved sign-ins for F1 TV, IndyCar and WEC+ are encrypted with a secret store
                  of your desktop, which Ravelton normally leaves to its browser engine to pick.
                  That works on GNOME and KDE, but on desktops it doesn't recognise (such as sway,
                  i3 and Hyprland) no store is used at all. Naming your store here gives those
                  setups real encryption, and is what "Remember me" on the sign-in form needs to
                  save your F1 TV password. Takes effect after a restart.
                  <SecretStorageStatusLine />
                </>
              ),
              keywords: ['keyring', 'password', 'gnome', 'kwallet', 'sign in'],
            }),
          ]
        : []),
    ],
  }
}
