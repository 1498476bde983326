/** Which call on the phone's call screen belongs to which call of the app. Its own ids are the phone's. */
export class Links {
  private readonly calls = new Map<string, string>();
  private readonly systemCalls = new Map<string, string>();
  /** When the app told the phone of a call that it placed itself. */
  private readonly reportedAt = new Map<string, number>();
  /** Nothing that is still heard of these counts. */
  private readonly finished = new Set<string>();

  link(id: string, callId: string) {
    this.calls.set(id, callId);
    this.systemCalls.set(callId, id);
  }

  linkOwn(id: string, callId: string) {
    this.link(id, callId);
    this.reportedAt.set(id, Date.now());
  }

  callOf = (id: string) => this.calls.get(id);
  systemCallOf = (callId: string) => this.systemCalls.get(callId);
  isOwn = (id: string) => this.reportedAt.has(id);
  ageOf = (id: string) => Date.now() - (this.reportedAt.get(id) ?? Date.now());
  isFinished = (id: string) => this.finished.has(id);

  forget(id: string) {
    const callId = this.calls.get(id);
    if (callId !== undefined && this.systemCalls.get(callId) === id) {
      this.systemCalls.delete(callId);
    }
    this.calls.delete(id);
    this.reportedAt.delete(id);
  }

  finish(id: string) {
    this.finished.add(id);
    this.forget(id);
  }
}
