/** Codes of links to what has no handle, and to groups that invite. */
import { randomBytes } from 'node:crypto';

export type ShareKind = 'user' | 'channel' | 'post';

export interface ShareTarget {
  kind: ShareKind;
  id: number;
}

/** 16 characters, so that nobody takes it for an account's invitation key. */
export const newLinkCode = () => randomBytes(12).toString('base64url');

export class ShareCodes {
  private readonly targets = new Map<string, ShareTarget>();

  find(code: string) {
    return this.targets.get(code);
  }

  /** Always the same one for the same target. */
  codeOf(target: ShareTarget) {
    for (const [code, { kind, id }] of this.targets) {
      if (kind === target.kind && id === target.id) return code;
    }
    const code = newLinkCode();
    this.targets.set(code, target);
    return code;
  }
}
