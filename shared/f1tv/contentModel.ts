import type {
  ActionLayout,
  AdditionalStreamType,
  ContentContainerKey,
  ContentContainerTargetType,
  TopContainerKey,
  TopContainerTargetType,
  TopContainerType,
} from './enumerations.ts'

// The catalogue as the streaming service sends it. Hardly any field can be counted on.

/** Ids are numbers in the service's answers and texts in routes. */
export type ContentId = number | string

/** What the service knows of the event that an item or a row belongs to. */
export interface EmfAttributes {
  readonly Global_Meeting_Name?: string
  readonly Global_Title?: string
  readonly Meeting_Name?: string
  readonly Meeting_Official_Name?: string
  readonly Meeting_Country_Name?: string
  readonly Meeting_Number?: number | string
  /** A date as text, or milliseconds since 1970. */
  readonly Meeting_Start_Date?: number | string
  readonly Meeting_End_Date?: number | string
  readonly Meeting_Display_Date?: string
  /** The round; "0" for none. */
  readonly Championship_Meeting_Ordinal?: string
  readonly Season_Meeting_Ordinal?: number
  readonly MeetingCountryKey?: number | string
  readonly MeetingKey?: number | string
  readonly MeetingSessionKey?: number | string
  readonly SessionKey?: number | string
  readonly session_index?: number
  /** Milliseconds since 1970. */
  readonly sessionStartDate?: number
  readonly sessionEndDate?: number
  /** The item has on-board cameras. */
  readonly OBC?: boolean
  readonly Series?: string
  /** The page that a bundle opens. */
  readonly PageID?: number | string
}

/** One feed of a session. */
export interface F1TVAdditionalStream {
  /** A main feed's name, or the driver's three letters. */
  readonly title: string
  readonly channelId: number
  readonly type: AdditionalStreamType
  readonly racingNumber?: number
  readonly driverFirstName?: string
  readonly driverLastName?: string
  readonly teamName?: string
  /** The team's colour. */
  readonly hex?: string
}

export interface F1TVContentMetadata {
  readonly contentId?: ContentId
  /** "VIDEO", "BUNDLE", "LAUNCHER" and others. */
  readonly contentType?: string
  /** "LIVE", "REPLAY", "MEETING" and others. */
  readonly contentSubtype?: string
  readonly videoType?: string
  readonly title?: string
  readonly titleBrief?: string
  readonly label?: string
  readonly longDescription?: string
  /** "01:32:10"; all zeros for an item without a duration. */
  readonly uiDuration?: string
  /** The lowest tier that may watch the item: "Access", "Pro" or "Premium". */
  readonly entitlement?: string
  readonly season?: number | string
  readonly year?: number | string
  readonly meetingKey?: number | string
  readonly emfAttributes?: EmfAttributes
  /** Only in the details of an item. */
  readonly additionalStreams?: readonly F1TVAdditionalStream[]
}

export interface F1TVAction {
  readonly key?: ContentContainerKey | TopContainerKey
  readonly layout?: ActionLayout
  readonly targetType?: ContentContainerTargetType | TopContainerTargetType
  /** A path of the service's web site; its third piece is a page id. */
  readonly href?: string
}

/** An item: a video, a bundle of videos, a link to another page. In a schedule, one series' sessions. */
export interface F1TVContentContainer {
  readonly id?: string
  readonly contentId?: ContentId
  readonly layout?: string
  readonly metadata?: F1TVContentMetadata
  readonly actions?: readonly F1TVAction[]
  readonly eventName?: string
  readonly events?: readonly F1TVContentContainer[]
}

/** A row of a page. */
export interface F1TVTopContainer {
  readonly id?: string
  readonly layout?: string
  readonly title?: string
  readonly metadata?: {
    readonly label?: string
    readonly tray_background?: string
    readonly emfAttributes?: EmfAttributes
  }
  readonly retrieveItems?: {
    readonly typeOriginal?: TopContainerType
    readonly resultObj?: {
      readonly total?: number
      readonly meetingName?: string
      readonly containers?: readonly F1TVContentContainer[]
    }
  }
  /** The meeting of a schedule that our pages put together. */
  readonly meeting?: F1TVContentContainer
}

/** The envelope of every answer of the content API. */
export interface F1TVResponse<Result> {
  /** "OK" on success. */
  readonly resultCode?: string
  readonly message?: string
  readonly errorDescription?: string
  readonly resultObj?: Result
}

export type F1TVPageResponse = F1TVResponse<{ readonly containers?: readonly F1TVTopContainer[] }>

export type UserSelectionsResponse = F1TVResponse<{
  readonly containers?: readonly F1TVContentContainer[]
}>

/** Only shown in reports, as it came. */
export type UserLocationResponse = F1TVResponse<Readonly<Record<string, unknown>>>

/** A page, with its rows and items sorted by kind. */
export interface F1TVPageContent {
  readonly pageTitle?: string
  /** The rows that hold at least one video. */
  readonly content: readonly F1TVTopContainer[]
  /** The items that lead to other pages. */
  readonly contentBundles: readonly F1TVContentContainer[]
  readonly videoContainers: readonly F1TVContentContainer[]
  /** Every row. */
  readonly topContainers: readonly F1TVTopContainer[]
  readonly schedules: readonly F1TVTopContainer[]
  readonly gpBanners: readonly F1TVTopContainer[]
}
