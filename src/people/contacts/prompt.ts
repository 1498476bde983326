import type { ContactsPermission } from '@/platform/addressBook.types';

interface PromptFacts {
  supported: boolean;
  permission: ContactsPermission;
  /** The user has closed the question. */
  dismissed: boolean;
}

/** Whether the system is still to be asked. */
const shouldShowContactsPrompt = ({ supported, permission, dismissed }: PromptFacts) =>
  supported && permission === 'undetermined' && !dismissed;

/** Without the user's consent they are asked for it, even if the system has been asked before. */
export const shouldShowContactsBanner = (hasConsent: boolean, facts: PromptFacts) =>
  hasConsent
    ? shouldShowContactsPrompt(facts)
    : facts.supported && !facts.dismissed && facts.permission !== 'denied';
