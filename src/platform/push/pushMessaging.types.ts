/** A message from the push service. Nothing in its data is checked yet. */
export interface PushMessage {
  data?: Record<string, unknown>;
  notification?: { title?: string; body?: string };
}
