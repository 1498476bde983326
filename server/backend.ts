import type { Habits } from './habits/habits';
import type { ClientLogEvent } from './http/api';
import type { Companions } from './live/companions';
import type { Connection, Connections } from './live/connections';
import type { Faults } from './live/faults';
import type { Pushes } from './live/pushes';
import type { Media } from './media';
import type { Rooms } from './rooms/rooms';
import type { CaptchaTokens } from './session/captchaTokens';
import type { SignInCodes } from './session/codes';
import type { Tokens } from './session/tokens';
import type { Uploads } from './uploads/uploads';
import type { World } from './world/world';

/** What every request handler can reach. */
export interface Backend {
  world: World;
  media: Media;
  rooms: Rooms;
  uploads: Uploads;
  connections: Connections;
  companions: Companions;
  faults: Faults;
  habits: Habits;
  pushes: Pushes;
  tokens: Tokens;
  codes: SignInCodes;
  captchaTokens: CaptchaTokens;
  /** Notes what breaks the protocol, or went wrong here. */
  complain(line: string): void;
  noteRequest(connection: Connection, type: string, payload: unknown): void;
  noteClientLog(event: ClientLogEvent): void;
  /** An account was made or changed. */
  accountChanged(): void;
}
