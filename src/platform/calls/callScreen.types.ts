/** A call as the phone's own call screen knows it. */
export interface SystemCall {
  id: string;
  /** "incoming" for a ring that was reported to it. */
  origin: string;
  /** "ringing" until it is answered. */
  status: string;
  /** As it was reported. */
  incomingCallEvent?: unknown;
}

export type SystemEndReason =
  'remoteEnded' | 'declinedElsewhere' | 'unanswered' | 'failed' | 'answeredElsewhere';

export interface IncomingCallEvent {
  eventId: string;
  serverCallId: string;
  hasVideo: boolean;
  startedAt?: string;
  caller: { id: string; displayName: string; avatarUrl?: string };
  /** What the app wants to know of the call later. */
  metadata?: Record<string, unknown>;
}

export interface OutgoingCallDisplay {
  id: string;
  displayName: string;
  avatarUrl?: string;
  phoneNumber?: string;
}

/** What happens to calls there, except for the ends that the app itself reports. */
export type SystemCallEvent =
  | { type: 'added'; session: SystemCall }
  | { type: 'answered'; id: string; requestId: string }
  | { type: 'ended'; id: string; session?: SystemCall }
  | { type: 'removed'; id: string }
  /** The user calls back from the phone's list of calls. */
  | { type: 'callIntent'; handle: unknown; handleType: string; hasVideo: boolean };

export interface AudioRoute {
  currentRoute: { outputs: { portType: string }[] };
}

/** It holds one call at a time. Each operation may fail; the app's own call goes on all the same. */
export interface CallScreen {
  /** From then on it tells when its address for rings changes. */
  registerForRings(): void;
  reportIncoming(event: IncomingCallEvent): Promise<void>;
  activeCall(): Promise<SystemCall | null>;
  /** Gives the new call's id. */
  startOutgoing(display: OutgoingCallDisplay, options: { hasVideo: boolean }): Promise<string>;
  reportConnected(id: string): Promise<void>;
  reportEnded(id: string, reason: SystemEndReason): Promise<void>;
  /** The call that the user has answered there is on. */
  fulfillAnswer(requestId: string): Promise<void>;
  failAnswer(id: string, requestId: string): Promise<void>;
  /** For one listener, who also hears of everything that has happened before. */
  listen(listener: (event: SystemCallEvent) => void): void;
  onAudioRouteChanged(listener: (route: AudioRoute) => void): () => void;
  onVoipTokenUpdated(listener: () => void): () => void;
}
