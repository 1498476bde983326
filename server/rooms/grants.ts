import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

import { clock } from '../clock';

/** Who may come into which room. */
export interface Grant {
  identity: string;
  name: string;
  room: string;
  canPublish: boolean;
  /** Milliseconds. */
  expiresAt: number;
}

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

const HEADER = encode({ alg: 'HS256', typ: 'JWT' });

/** Signed in the form that the clients' media library knows. */
export class Grants {
  private readonly key = randomBytes(32);
  private issued = 0;
  /** The last one of everybody who was sent out, by room and identity. */
  private readonly revoked = new Map<string, number>();

  issue({ identity, name, room, canPublish, expiresAt }: Grant) {
    const video = { room, roomJoin: true, canPublish, canSubscribe: true, canPublishData: true };
    const exp = Math.floor(expiresAt / 1000);
    const claims = { iss: 'local', sub: identity, name, exp, jti: ++this.issued, video };
    const content = `${HEADER}.${encode(claims)}`;
    return `${content}.${this.sign(content).toString('base64url')}`;
  }

  /** Those that they have so far. */
  revoke(room: string, identity: string) {
    this.revoked.set(`${room} ${identity}`, this.issued);
  }

  /** None for a token that is forged, broken, revoked or past its time. */
  read(token: string): Grant | undefined {
    const end = token.lastIndexOf('.');
    const content = token.slice(0, end);
    const signature = Buffer.from(token.slice(end + 1), 'base64url');
    const expected = this.sign(content);
    if (signature.length !== expected.length || !timingSafeEqual(signature, expected)) return;
    const claims = JSON.parse(Buffer.from(content.split('.')[1], 'base64url').toString());
    const { sub: identity, name, exp, jti, video } = claims;
    const expiresAt = exp * 1000;
    const isRevoked = jti <= (this.revoked.get(`${video.room} ${identity}`) ?? 0);
    if (isRevoked || expiresAt <= clock.now()) return;
    return { identity, name, room: video.room, canPublish: video.canPublish, expiresAt };
  }

  private sign(content: string) {
    return createHmac('sha256', this.key).update(content).digest();
  }
}
