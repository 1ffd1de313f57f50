/** Publishes a message to the paired display. None can be paired yet, so there is nobody to tell. */
export function publish_to_display(_message: Record<string, unknown>): void {}
