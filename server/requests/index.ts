/** Every request by its type. A new one is one more entry in the file of its feature. */
import { botRequests } from './bots';
import { callRequests } from './calls';
import { channelRequests } from './channels';
import { chatRequests } from './chats';
import { draftRequests } from './drafts';
import { groupRequests } from './groups';
import { handleRequests } from './handles';
import { importRequests } from './imports';
import { invitationRequests, invitationSignInRequests } from './invitations';
import { linkRequests } from './links';
import { membershipRequests } from './membership';
import { messageRequests } from './messages';
import { peopleRequests } from './people';
import { profileRequests } from './profile';
import { reactionRequests } from './reactions';
import { reportRequests } from './reports';
import type { Caller, RequestType, Session } from './request';
import { scheduledRequests } from './scheduled';
import { sessionRequests } from './session';
import { signInRequests } from './signIn';
import { storyRequests } from './stories';

export const onAuth = {
  ...signInRequests,
  ...invitationSignInRequests,
} satisfies Record<string, RequestType<Caller>>;

export const onMessage = {
  ...sessionRequests,
  ...invitationRequests,
  ...chatRequests,
  ...membershipRequests,
  ...messageRequests,
  ...reactionRequests,
  ...scheduledRequests,
  ...draftRequests,
  ...peopleRequests,
  ...reportRequests,
  ...profileRequests,
  ...handleRequests,
  ...linkRequests,
  ...groupRequests,
  ...channelRequests,
  ...importRequests,
  ...storyRequests,
  ...botRequests,
  ...callRequests,
} satisfies Record<string, RequestType<Session>>;

/** Spelt out, so that a compiler's complaint shows the fields and not how their type came about. */
type Plain<V> = V extends readonly (infer Item)[]
  ? readonly Plain<Item>[]
  : V extends object
    ? keyof V extends never
      ? Record<string, never>
      : { [K in keyof V]: Plain<V[K]> }
    : V;

type FieldsOf<Table> = {
  [T in keyof Table]: Table[T] extends RequestType<never, infer V> ? Plain<V> : never;
};

/** The fields of every request, by its type: the app's requests are checked against them. */
export type SignInRequests = FieldsOf<typeof onAuth>;
export type SessionRequests = FieldsOf<typeof onMessage>;
