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
import type { Caller, RequestType, Session } from './request';
import { scheduledRequests } from './scheduled';
import { sessionRequests } from './session';
import { signInRequests } from './signIn';

export const onAuth: Record<string, RequestType<Caller>> = {
  ...signInRequests,
  ...invitationSignInRequests,
};

export const onMessage: Record<string, RequestType<Session>> = {
  ...sessionRequests,
  ...invitationRequests,
  ...chatRequests,
  ...membershipRequests,
  ...messageRequests,
  ...reactionRequests,
  ...scheduledRequests,
  ...draftRequests,
  ...peopleRequests,
  ...profileRequests,
  ...handleRequests,
  ...linkRequests,
  ...groupRequests,
  ...channelRequests,
  ...importRequests,
  ...botRequests,
  ...callRequests,
};
