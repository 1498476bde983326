/** What keeps people signed in over a restart: the signing key, and the accounts made here. */
import { randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

import { isOpenedHere, newPerson } from './accounts';
import type { Person } from '../world/records';
import type { World } from '../world/world';

const KEPT = [
  'id',
  'phone',
  'name',
  'lastname',
  'handle',
  'admitted',
  'invitedBy',
  'needsOnboarding',
] as const satisfies (keyof Person)[];

type KeptPerson = Pick<Person, (typeof KEPT)[number]>;

export class KeptState {
  private key = randomBytes(32);
  private people: KeptPerson[] = [];
  private endedSessions: string[] = [];

  /** Without a file, nothing outlives the process. */
  constructor(private readonly file?: string) {
    if (!file) return;
    try {
      const { key, people, endedSessions = [] } = JSON.parse(readFileSync(file, 'utf8'));
      this.key = Buffer.from(key, 'base64');
      this.people = people;
      this.endedSessions = endedSessions;
    } catch {
      // The first start, or a file that a crash cut short: everybody signs in anew.
    }
  }

  get signingKey() {
    return this.key;
  }

  restore({ people, devices }: World) {
    for (const person of this.people) people.set(person.id, newPerson(person));
    for (const session of this.endedSessions) devices.ended.add(session);
  }

  save({ people, devices }: World) {
    if (!this.file) return;
    const kept = [...people.values()]
      .filter((person) => isOpenedHere(person) && !person.deleted)
      .map((person) => Object.fromEntries(KEPT.map((field) => [field, person[field]])));
    const state = JSON.stringify({
      key: this.key.toString('base64'),
      people: kept,
      endedSessions: [...devices.ended],
    });
    mkdirSync(dirname(this.file), { recursive: true });
    writeFileSync(`${this.file}.new`, state, { mode: 0o600 });
    renameSync(`${this.file}.new`, this.file);
  }
}
