/** As people read and type it: groups of four capitals and digits. */
export const formatInviteCode = (text: string) =>
  (
    text
      .replace(/[^a-z\d]/gi, '')
      .toUpperCase()
      .match(/.{1,4}/g) ?? []
  ).join('-');

const errorTexts = new Map([
  ['INVITE_REQUIRED', 'Введите ключ приглашения'],
  ['INVITE_INVALID', 'Неверный ключ приглашения'],
  ['INVITE_USED', 'Этот ключ уже использован'],
]);

export const inviteErrorMessage = (code = '') => errorTexts.get(code) ?? null;

const onboardingStatuses = ['pending', 'dismissed', 'done'] as const;

/** Whether the card that explains invitations still waits for a new user. */
export type InviteOnboardingStatus = (typeof onboardingStatuses)[number];

export const inviteOnboardingKey = (userId: number) => `invite:onboarding:${userId}`;

export const parseInviteOnboardingStatus = (stored: string | null): InviteOnboardingStatus | null =>
  onboardingStatuses.find((status) => status === stored) ?? null;

export const shouldShowInviteOnboarding = ({
  status,
  inviteEnabled,
}: {
  status: InviteOnboardingStatus | null;
  inviteEnabled: boolean;
}) => status === 'pending' && inviteEnabled;
