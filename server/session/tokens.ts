import { randomUUID } from 'node:crypto';

import { clock } from '../clock';
import { signedTokens } from './signedTokens';

export interface Claims {
  user: number;
  role: string;
  /** Stays the same in renewed tokens. */
  session: string;
  /** Unix seconds. */
  exp: number;
}

/** Signed session tokens; one of another key, or past its time, is nobody's. */
export class Tokens {
  private readonly signed;

  constructor(
    key: Buffer,
    readonly lifeSeconds: number,
  ) {
    this.signed = signedTokens(key);
  }

  issue(user: number, role = 'user', session: string = randomUUID()) {
    const exp = Math.ceil(clock.now() / 1000 + this.lifeSeconds);
    return this.signed.write({ user, role, session, exp } satisfies Claims);
  }

  read(token: string): Claims | null {
    const claims: Claims | null = this.signed.read(token);
    return claims && claims.exp * 1000 > clock.now() ? claims : null;
  }
}
