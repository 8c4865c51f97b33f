/**
 * Larger files of the application come to a device in parts of so many bytes, so that a broken connection costs only the one
 * under way. The host has these parts and no others. By its name the build keeps this file in the service worker's own script.
 */
export const partSize = 3_000_000
