/** What plays voice messages and video notes: one player for each kind, whose source changes. */

export interface ClipStatus {
  /** In seconds, like the next. */
  currentTime: number;
  /** 0 while unknown. */
  duration: number;
  playing: boolean;
  isBuffering: boolean;
  isLoaded: boolean;
  /** Only in the one report about it, like the next. */
  didJustFinish: boolean;
  error: boolean;
}

/** For the system's own media controls. */
export interface ClipMetadata {
  title: string;
  artist?: string;
}

export interface ClipBackend {
  /** Replaces the source. Nothing is reported of the former one from then on. */
  load(address: string, metadata: ClipMetadata): void;
  play(): void;
  pause(): void;
  /** Before the source is there, the last wish counts. */
  seekTo(seconds: number): void;
  /** Lets go of the source. */
  release(): void;
  /** Lets go of the player, too: the last that is asked of a backend. */
  end(): void;
  /** Nothing removes them. */
  setOutsideControls(metadata: ClipMetadata | null): void;
  hasOutsideControls(): boolean;
  /** Replaces an earlier listener. */
  onStatus(listener: (status: ClipStatus) => void): void;
}

/** Takes what a backend survives without telling anybody. */
export type NoteFailure = (tag: string, error: unknown) => void;

export interface VideoBackend<Player> extends ClipBackend {
  /** For the one view that shows it. */
  player(): Player;
  onPlayerChange(listener: () => void): () => void;
}
