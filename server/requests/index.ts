/** Every request by its type. A new one is one more entry in the file of its feature. */
import { callRequests } from './calls';
import { channelRequests } from './channels';
import { chatRequests } from './chats';
import { draftRequests } from './drafts';
import { invitationRequests, invitationSignInRequests } from './invitations';
import { messageRequests } from './messages';
import { peopleRequests } from './people';
import type { Caller, RequestType, Session } from './request';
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
  ...messageRequests,
  ...draftRequests,
  ...peopleRequests,
  ...channelRequests,
  ...callRequests,
};
