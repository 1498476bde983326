export type UploadKind = 'image' | 'video' | 'audio' | 'videoNote';

/** One file on its way to the server, from picking until its message has been accepted. */
export interface UploadItem {
  clientKey: string;
  kind: UploadKind;
  localUri: string;
  status: 'queued' | 'uploading' | 'done' | 'failed';
  /** 0 to 1. */
  progress: number;
  width?: number;
  height?: number;
  durationMs?: number;
  waveform?: number[];
  /** Side of a video note's square frame. */
  dimension?: number;
  /** A still frame on this device. */
  posterUri?: string;

  /** What the server answered; which of them depends on the kind. */
  url?: string;
  videoId?: number;
  publicId?: string;
  posterPublicId?: string;

  /** For the user. */
  error?: string;
  /** The `clientId` of the message that carries the item; while absent, it belongs to the composer. */
  committedTo?: string;
}

/** A finished upload as requests carry it. */
export type OutgoingMedia =
  | { type: 'image'; url: string; width?: number; height?: number }
  | { type: 'video'; videoId: number; width?: number; height?: number; posterPublicId?: string }
  | { type: 'audio'; publicId: string; durationMs: number; waveform?: number[] }
  | {
      type: 'videoNote';
      publicId: string;
      durationMs: number;
      dimension?: number;
      posterPublicId?: string;
    };
