import { createHmac, timingSafeEqual } from 'node:crypto';

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

const HEADER = encode({ alg: 'HS256', typ: 'JWT' });

/** Writes claims into tokens that nobody else can write, and reads them again. */
export const signedTokens = (key: Buffer) => {
  const sign = (content: string) => createHmac('sha256', key).update(content).digest();
  return {
    write(claims: object) {
      const content = `${HEADER}.${encode(claims)}`;
      return `${content}.${sign(content).toString('base64url')}`;
    },

    /** Null for a token that is forged or broken. */
    read(token: string) {
      const end = token.lastIndexOf('.');
      const content = token.slice(0, end);
      const signature = Buffer.from(token.slice(end + 1), 'base64url');
      const expected = sign(content);
      if (signature.length !== expected.length || !timingSafeEqual(signature, expected))
        return null;
      return JSON.parse(Buffer.from(content.split('.')[1], 'base64url').toString());
    },
  };
};
