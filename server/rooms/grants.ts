import { randomBytes } from 'node:crypto';

import { clock } from '../clock';
import { signedTokens } from '../session/signedTokens';

/** Who may come into which room. */
export interface Grant {
  identity: string;
  name: string;
  room: string;
  canPublish: boolean;
  /** Milliseconds. */
  expiresAt: number;
}

/** Signed in the form that the clients' media library knows. */
export class Grants {
  private readonly signed = signedTokens(randomBytes(32));
  private issued = 0;
  /** The last one of everybody who was sent out, by room and identity. */
  private readonly revoked = new Map<string, number>();

  issue({ identity, name, room, canPublish, expiresAt }: Grant) {
    const video = { room, roomJoin: true, canPublish, canSubscribe: true, canPublishData: true };
    const exp = Math.floor(expiresAt / 1000);
    return this.signed.write({ iss: 'local', sub: identity, name, exp, jti: ++this.issued, video });
  }

  /** Those that they have so far. */
  revoke(room: string, identity: string) {
    this.revoked.set(`${room} ${identity}`, this.issued);
  }

  /** None for a token that is forged, broken, revoked or past its time. */
  read(token: string): Grant | undefined {
    const claims = this.signed.read(token);
    if (!claims) return;
    const { sub: identity, name, exp, jti, video } = claims;
    const expiresAt = exp * 1000;
    const isRevoked = jti <= (this.revoked.get(`${video.room} ${identity}`) ?? 0);
    if (isRevoked || expiresAt <= clock.now()) return;
    return { identity, name, room: video.room, canPublish: video.canPublish, expiresAt };
  }
}
