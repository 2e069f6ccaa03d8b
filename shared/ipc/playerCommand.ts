/**
 * Names the commands for a player and ties each one to the data it carries, so that a message with
 * the wrong data fails to compile.
 */
export enum PlayerCommand {
  GET_VOLUME = 'get_volume',
  GET_MUTED = 'get_muted',
  GET_CURRENT_TIME = 'get_current_time',
  /**
   * The text sent is the value, which here differs from the member's name.
   */
  GET_PLAYER_INFO = 'get_stream_info',
  GET_SPEEDOMETER = 'get_speedometer',
  GET_TELEMETRY_HEADER = 'get_telemetry_header',
  GET_TARGET_LATENCY = 'get_target_latency',
  SET_PAUSED = 'set_paused',
  SET_VOLUME = 'set_volume',
  SET_MUTED = 'set_muted',
  SET_TARGET_LATENCY = 'set_target_latency',
  SWITCH_STREAM = 'switch_stream',
  TOGGLE_SPEEDOMETER = 'toggle_speedometer',
  SET_DRIVER_HEADER_MODE = 'set_driver_header_mode',
  SEEK = 'seek',
  SYNC = 'sync',
}

/**
 * A command listed here must come with `data`, even if its members are optional: toggling pause
 * takes an empty object.
 */
interface CommandData {
  /** Without `paused` it toggles; so do `muted` and `visible`. */
  [PlayerCommand.SET_PAUSED]: { readonly paused?: boolean }
  [PlayerCommand.SET_MUTED]: { readonly muted?: boolean }
  [PlayerCommand.TOGGLE_SPEEDOMETER]: { readonly visible?: boolean }
  /** Seconds. */
  [PlayerCommand.SEEK]: { readonly relative?: number; readonly absolute?: number }
  [PlayerCommand.SET_VOLUME]: { readonly volume: number }
  [PlayerCommand.SET_DRIVER_HEADER_MODE]: { readonly mode: string }
}

/**
 * Builds one message type per command, then indexes that map by the whole enum to get their union.
 * Checking `command` thus narrows `data`.
 */
export type PlayerCommandMessage = {
  [Command in PlayerCommand]: Command extends keyof CommandData
    ? { readonly command: Command; readonly data: CommandData[Command] }
    : { readonly command: Command; readonly data?: unknown }
}[PlayerCommand]
