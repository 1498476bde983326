import type { MobileContact } from './records';

/** Where somebody is signed in. */
export interface SignedInDevice {
  /** The installation. */
  uuid: string;
  userId: number;
  session: string;
  platform: string;
  version: string;
  ip: string;
  /** When its last connection ended, in milliseconds; none while it is connected. */
  leftAt?: number;
  /** Its address book, once its user has agreed to that. */
  contacts?: readonly MobileContact[];
}

export class Devices {
  /** Sessions whose tokens are worth nothing any more. */
  readonly ended = new Set<string>();
  /** An installation has one user at a time. */
  private readonly signedIn = new Map<string, SignedInDevice>();

  enter(device: SignedInDevice) {
    const { contacts } = this.find(device.userId, device.uuid) ?? {};
    this.signedIn.set(device.uuid, { ...device, contacts });
  }

  of(userId: number) {
    return [...this.signedIn.values()].filter((device) => device.userId === userId);
  }

  find(userId: number, uuid: string) {
    const device = this.signedIn.get(uuid);
    return device?.userId === userId ? device : undefined;
  }

  /** Its user has signed out there. */
  forget(uuid: string) {
    this.signedIn.delete(uuid);
  }

  end({ uuid, session }: SignedInDevice) {
    this.signedIn.delete(uuid);
    this.ended.add(session);
  }
}
