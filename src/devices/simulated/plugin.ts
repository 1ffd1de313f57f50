// biome-ignore lint/suspicious/noExplicitAny: each method knows its own options
type Method = (...options: any[]) => unknown

/** A native plug-in that a simulated app has. */
export interface SimulatedPlugin {
  platforms: ('ios' | 'android')[]
  /** Its methods by name; `emit` raises its events. */
  create(emit: (event: string, detail?: Record<string, unknown>) => void): Record<string, Method>
}
