import { createHmac, randomUUID, timingSafeEqual } from 'node:crypto';

import { clock } from '../clock';

export interface Claims {
  user: number;
  role: string;
  /** Stays the same in renewed tokens. */
  session: string;
  /** Unix seconds. */
  exp: number;
}

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

const HEADER = encode({ alg: 'HS256', typ: 'JWT' });

/** Signed session tokens; one of another key, or past its time, is nobody's. */
export class Tokens {
  constructor(
    private readonly key: Buffer,
    readonly lifeSeconds: number,
  ) {}

  issue(user: number, role = 'user', session: string = randomUUID()) {
    const exp = Math.ceil(clock.now() / 1000 + this.lifeSeconds);
    const content = `${HEADER}.${encode({ user, role, session, exp } satisfies Claims)}`;
    return `${content}.${this.sign(content).toString('base64url')}`;
  }

  read(token: string): Claims | null {
    const end = token.lastIndexOf('.');
    const content = token.slice(0, end);
    const signature = Buffer.from(token.slice(end + 1), 'base64url');
    const expected = this.sign(content);
    if (signature.length !== expected.length || !timingSafeEqual(signature, expected)) return null;
    const claims: Claims = JSON.parse(Buffer.from(content.split('.')[1], 'base64url').toString());
    return claims.exp * 1000 > clock.now() ? claims : null;
  }

  private sign(content: string) {
    return createHmac('sha256', this.key).update(content).digest();
  }
}
