// Loaded into the weekend's process, whose processor time no other process can read on every platform.

process.on('message', () => {
  const { user, system } = process.cpuUsage()
  process.send?.((user + system) / 1000)
})
// The channel alone doesn't keep a stopped weekend alive.
process.channel?.unref()
