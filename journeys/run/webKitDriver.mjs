/**
 * Runs WebKit's driver on a screen that nobody sees, and says its port. It needs a process group of its own: when its input
 * ends, as it does with whoever started it, everything in that group ends, the browser too.
 */
import { spawn } from 'node:child_process'

process.stdin.resume().on('end', () => process.kill(0, 'SIGTERM'))

const screen = spawn('Xvfb', ['-displayfd', '1', '-nolisten', 'tcp', '-screen', '0', '390x844x24'], {
  stdio: ['ignore', 'pipe', 'ignore'],
})
screen.stdout.once('data', (display) => {
  // No two screens have the same number.
  const port = 4400 + Number(display)
  const env = { ...process.env, DISPLAY: `:${Number(display)}` }
  // What pages write to their console goes where faults go.
  spawn('WebKitWebDriver', [`--port=${port}`], { env, stdio: ['ignore', 2, 2] })
  process.stdout.write(String(port))
})
