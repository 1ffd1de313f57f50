// biome-ignore lint/suspicious/noExplicitAny: each method knows its own options
type Method = (...given: any[]) => unknown

export interface SimulatedPlugin {
  platforms: ('ios' | 'android')[]
  /** It may be missing until `deviceready`. */
  late?: true
  /** Its calls return nothing. Answers go to a function that they are given, or come as an event. */
  mute?: true
  /** Makes the plug-in's methods, by name; `emit` raises its events. */
  create(emit: (event: string, detail?: Record<string, unknown>) => void): Record<string, Method>
}

/** Picks one of the ways at random. Where nobody knows how a device behaves, the pages mustn't rely on any of them. */
export const either = <Way>(...ways: Way[]): Way => ways[Math.floor(Math.random() * ways.length)]!
