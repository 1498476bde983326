import type { Page } from 'playwright-core';

import type { App } from './browser';

/** Remembers every track of a camera or microphone that the page opens. */
export const watchDevices = () => {
  const tracks: MediaStreamTrack[] = [];
  Object.assign(globalThis, { tracks });
  const { mediaDevices } = navigator;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => {
    const stream = await open(wanted);
    tracks.push(...stream.getTracks());
    return stream;
  };
  const { clone } = MediaStreamTrack.prototype;
  MediaStreamTrack.prototype.clone = function () {
    const copy = clone.call(this);
    tracks.push(copy);
    return copy;
  };
};

/** What is on: "video", "audio". */
export const devicesOn = (page: Page) =>
  page.evaluate(() =>
    (globalThis as unknown as { tracks: MediaStreamTrack[] }).tracks
      .filter(({ readyState }) => readyState === 'live')
      .map(({ kind }) => kind),
  );

/** The clock of a take that has lasted so many seconds or more: a busy page leaves some out. */
export const clockFrom = (seconds: number, end = '$') =>
  new RegExp(`^0:(0[${seconds}-9]|[1-5]\\d)${end}`);

/** What the handles leave of a take at least. */
export const LEAST_TAKE_MS = 500;

/** For a page: a clip lasts a few seconds, and a busy machine may need longer for what happens meanwhile. */
export const playSlowly = () => {
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    this.playbackRate = 0.1;
    return play.call(this);
  };
};

export const isOff = (page: Page) => expect.poll(() => devicesOn(page)).toEqual([]);

interface SentMedia {
  type: string;
  durationMs: number;
  dimension?: number;
  waveform?: number[];
}

/** In the order in which it was sent. What the server refused for the moment has come again. */
export const sentMedia = ({ server }: App, kind: 'audio' | 'videoNote') => {
  const messages = server.received
    .filter(({ type }) => type === 'message')
    .map(({ payload }) => payload as { message: { localId: string; media?: SentMedia[] } })
    .map(({ message }) => [message.localId, message.media ?? []] as const);
  return [...new Map(messages).values()].flat().filter(({ type }) => type === kind);
};
