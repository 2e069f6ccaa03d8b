/*
 * Describes the players to GraphQL callers: the types they read, the inputs they send, and the
 * queries and mutations. The text holds no logic; the server merges this module with
 * playerResolvers.ts into one schema part, so the two have to change together. A field of Player
 * or PlayerState is read by name from the object that describePlayer or describeState returns. A
 * new field therefore needs a member there too, or it answers null, and an error if it is marked
 * with "!".
 */
import { AlwaysOnTopLevel } from '../../../shared/localInterface.ts'

/**
 * The values of AlwaysOnTopLevel are written in from the shared enum, but those of PlayerType and
 * DriverHeaderMode are spelled out and must be kept equal to the shared ones by hand. Optional
 * arguments carry meaning: leaving out fullscreen, alwaysOnTop, paused, muted or visible asks for
 * a toggle. `player` is non-null, so an unknown id voids the whole answer's data, not just that
 * field. GraphQL runs the mutations of one operation in order, so leaving full screen can be
 * written before setting bounds. Calling one mutation twice with different arguments takes
 * aliases, which count towards the request limit.
 */
export const typeDefs = /* GraphQL */ `
  "What a player shows"
  enum PlayerType {
    "An additional stream, such as the international feed, the live show, the data channel or the driver tracker"
    ADDITIONAL
    "A driver's on-board camera"
    OBC
  }

  "The window levels of macOS"
  enum AlwaysOnTopLevel { ${Object.values(AlwaysOnTopLevel).join(' ')} }

  "What the header of an on-board stream shows"
  enum DriverHeaderMode {
    "Nothing"
    NONE
    "The driver's live timing, when live timing is available"
    OBC_LIVE_TIMING
    "The driver's headshot and abbreviation"
    DRIVER_HEADER
  }

  "An open player window"
  type Player {
    "The window's id"
    id: ID!
    "What the player shows"
    type: PlayerType!
    "Where the player stands and how it sounds"
    state: PlayerState
    "The driver of an on-board stream"
    driverData: PlayerDriverData
    "The stream that is shown"
    streamData: PlayerStreamData
    "The window's outer position and size"
    bounds: Rectangle!
    "Whether the window is full screen"
    fullscreen: Boolean!
    "Whether the window floats above others"
    alwaysOnTop: Boolean!
    "Whether the window keeps the 16:9 aspect ratio"
    maintainAspectRatio: Boolean!
  }

  "A player's last report"
  type PlayerState {
    "The time of the report in seconds since the epoch; 0 without a report"
    ts: Float!
    "Whether the player is paused"
    paused: Boolean!
    "Whether the player is muted"
    muted: Boolean!
    "0 to 100, or up to 200 on the open player with the setting 'Allow volume above 100%'"
    volume: Float!
    "Whether the stream is live"
    live: Boolean!
    "The position in seconds, at the time of the report"
    currentTime: Float
    "currentTime, plus the seconds since the report while the player is playing"
    interpolatedCurrentTime: Float
  }

  "The driver of an on-board stream"
  type PlayerDriverData {
    "The racing number"
    driverNumber: Int!
    "The driver's three-letter abbreviation"
    tla: String!
    "The driver's first name"
    firstName: String!
    "The driver's last name"
    lastName: String!
    "The name of the driver's team"
    teamName: String!
  }

  "The stream that a player shows"
  type PlayerStreamData {
    "The content item of the streaming service"
    contentId: ID
    "The race weekend"
    meetingKey: String
    "The session"
    sessionKey: String
    "The channel inside a content item with several streams"
    channelId: Int
    "The name of the feed, or the driver's abbreviation"
    title: String
  }

  "A window's position and size"
  type Rectangle {
    "The left edge"
    x: Int!
    "The top edge"
    y: Int!
    "The width"
    width: Int!
    "The height"
    height: Int!
  }

  "A window's position and size; any member may be left out"
  input RectangleInput {
    "The left edge"
    x: Int
    "The top edge"
    y: Int
    "The width"
    width: Int
    "The height"
    height: Int
  }

  "A stream and the window for it. Name the stream by channelId, driverTla, driverNumber or streamTitle"
  input PlayerCreateInput {
    "The content item of the streaming service"
    contentId: ID!
    "The channel inside the content item"
    channelId: Int
    "The abbreviation of the driver whose on-board stream to open"
    driverTla: String
    "The racing number of the driver whose on-board stream to open"
    driverNumber: Int
    "The stream's title, such as INTERNATIONAL"
    streamTitle: String
    "Where the window opens; 720 by 405 unless given"
    bounds: RectangleInput
    "Whether the window opens full screen"
    fullscreen: Boolean
    "Whether the window floats above others"
    alwaysOnTop: Boolean
    "False leaves the window's aspect ratio free"
    maintainAspectRatio: Boolean
  }

  extend type Query {
    "Every open player"
    players: [Player!]!
    "The player with that id"
    player(id: ID!): Player!
  }

  extend type Mutation {
    "Opens a player and returns its id. The player is listed once its page has loaded the stream"
    playerCreate(input: PlayerCreateInput!): ID!
    "Closes a player"
    playerDelete(id: ID!): Boolean!
    "Sets full screen, or toggles it without a value; returns the new state"
    playerSetFullscreen(id: ID!, fullscreen: Boolean): Boolean!
    "Sets always on top, or toggles it without a value; returns the new state"
    playerSetAlwaysOnTop(id: ID!, alwaysOnTop: Boolean, level: AlwaysOnTopLevel): Boolean!
    "Sets the given members of the window's bounds; returns the new bounds"
    playerSetBounds(id: ID!, bounds: RectangleInput!): Rectangle!
    "Sets the volume, which the player clamps to its range; returns the volume as requested"
    playerSetVolume(id: ID!, volume: Float!): Float!
    "Pauses or resumes, or toggles without a value; returns the new state"
    playerSetPaused(id: ID!, paused: Boolean): Boolean!
    "Mutes or unmutes, or toggles without a value; returns true once done"
    playerSetMuted(id: ID!, muted: Boolean): Boolean!
    "Seeks to or by a number of seconds and returns the position. Doesn't work on live players"
    playerSeekTo(id: ID!, absolute: Float, relative: Float): Float!
    "Syncs the other players to this one; returns whether a sync started"
    playerSync(id: ID!): Boolean!
    "Shows or hides the speedometer, or toggles it without a value; returns the new visibility"
    playerSetSpeedometerVisibility(id: ID!, visible: Boolean): Boolean!
    "Sets what the header of an on-board stream shows; returns the mode"
    playerSetDriverHeaderMode(id: ID!, mode: DriverHeaderMode!): DriverHeaderMode!
  }
`
