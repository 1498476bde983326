import { randomBytes } from 'node:crypto';

const TOKEN_LIFE_MS = 5 * 60_000;

/** Proofs that somebody has passed the captcha, each good for one code. */
export class CaptchaTokens {
  private readonly expiry = new Map<string, number>();

  issue() {
    const token = randomBytes(24).toString('base64url');
    this.expiry.set(token, Date.now() + TOKEN_LIFE_MS);
    return token;
  }

  redeem(token: string) {
    const until = this.expiry.get(token) ?? 0;
    this.expiry.delete(token);
    return until > Date.now();
  }
}
