/*
 * Holds the donation services as plain records, from which the donate menu and the donate dialog
 * draw their entries.
 */
import LocalCafe from '@mui/icons-material/LocalCafe'
import Loyalty from '@mui/icons-material/Loyalty'
import { shortLink } from '../../main_window/kit/makerLinks.ts'

/**
 * Both links carry the same campaign tags, whichever component shows them.
 */
const ORIGIN = { utm_medium: 'button', utm_campaign: 'donate-button' }

export const TIP_SERVICE = {
  name: 'Tip Jar',
  href: shortLink('/donate/tip', ORIGIN),
  Icon: LocalCafe,
  frequencies: 'One-time/Monthly/Yearly',
  paymentMethods: 'Credit Cards, Apple Pay, Google Pay',
  summary: 'Supports credit cards, Apple Pay and Google Pay, donate one-time or become a member.',
}

export const MEMBERSHIP_SERVICE = {
  name: 'Membership',
  href: shortLink('/donate/membership', ORIGIN),
  Icon: Loyalty,
  frequencies: 'Monthly',
  paymentMethods: 'PayPal, Credit Cards, Apple Pay, Google Pay',
  summary:
    'Supports PayPal, credit cards, Apple Pay and Google Pay, support the project on a monthly basis.',
}

/**
 * The array order is the display order, and `href` serves as the React key, so it must differ
 * between entries.
 */
export const DONATION_SERVICES = [TIP_SERVICE, MEMBERSHIP_SERVICE]
