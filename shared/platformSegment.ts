/** How the maker's per-platform paths name a system. Only macOS has a build for each processor. */
export function getPlatformSegment(system: { platform: string; arch: string }): string {
  return system.platform === 'darwin' ? `darwin_${system.arch}` : system.platform
}
