import { execFileSync, execSync } from 'node:child_process'

/** What somebody types who may do it by hand. */
export const aptCommand = (/** @type {string[]} */ packages) =>
  `sudo apt-get update && sudo apt-get install -y --no-install-recommends ${packages.join(' ')}`

/**
 * Installs Debian packages where this may be done unasked; false where it may not.
 * @param {string[]} packages
 * @param {string[]} services that come with them, and start neither now nor with the computer
 */
export function aptInstall(packages, services = []) {
  const asRoot = rightToInstall()
  if (!asRoot) return false
  console.log(`Installing ${packages.join(', ')}.`)
  const script = `set -e
    policy=/usr/sbin/policy-rc.d
    if [ -e $policy ]; then policy=; else printf '#!/bin/sh\\nexit 101\\n' >$policy; chmod 755 $policy; fi
    trap 'rm -f $policy' EXIT
    export DEBIAN_FRONTEND=noninteractive
    apt-get update -q
    apt-get install -y --no-install-recommends ${packages.join(' ')}
    if [ -d /run/systemd/system ]; then systemctl disable ${services.join(' ')} || true; fi`
  const [program = '', ...options] = [...asRoot, 'sh', '-c', script]
  execFileSync(program, options, { stdio: ['ignore', 'ignore', 'inherit'] })
  return true
}

/** What to put before a command that installs, or undefined when nothing may be installed. */
function rightToInstall() {
  if (answer('apt-get --version') === '') return undefined
  if (process.getuid?.() === 0) return []
  return answer('sudo -n id') ? ['sudo', '-n'] : undefined
}

/** What a command says; nothing when it fails. */
export function answer(/** @type {string} */ command) {
  try {
    return execSync(command, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim()
  } catch {
    return ''
  }
}
