/*
 * Holds the tabs of profiles and groups, and tells which of them show a chat's media. What both
 * bars have in common is the same objects, and the key types are read off the arrays, so a new
 * entry widens its type by itself.
 */
import type { SegmentedTab } from '@/ui/controls';

/** Tabs with what a chat holds; their keys are also the categories that the server knows. */
const CHAT_MEDIA_TAB_KEYS = ['media', 'voice', 'links'] as const;
export type ChatMediaCategory = (typeof CHAT_MEDIA_TAB_KEYS)[number];

/**
 * Narrows a key for callers: `voice` passes, `members` and `files` don't.
 */
export const isChatMediaTab = (key: string): key is ChatMediaCategory =>
  (CHAT_MEDIA_TAB_KEYS as readonly string[]).includes(key);

const MEDIA = { key: 'media', label: 'Медиа' } as const;
const FILES = { key: 'files', label: 'Файлы', disabled: true } as const;
const MUSIC = { key: 'music', label: 'Музыка', disabled: true } as const;
const VOICE = { key: 'voice', label: 'Голосовые' } as const;
const LINKS = { key: 'links', label: 'Ссылки' } as const;

const STORY_TAB_KEY = 'story';
export const STORY_TAB = { key: STORY_TAB_KEY, label: 'История' } as const;

export const GROUP_MEMBERS_TAB = 'members';

export const PROFILE_TABS = [
  MEDIA,
  FILES,
  MUSIC,
  VOICE,
  LINKS,
  { key: 'groups', label: 'Группы', disabled: true },
] as const satisfies SegmentedTab[];

export const GROUP_TABS = [
  { key: GROUP_MEMBERS_TAB, label: 'Участники' },
  MEDIA,
  FILES,
  MUSIC,
  VOICE,
  LINKS,
] as const satisfies SegmentedTab[];

/**
 * The story tab isn't in `PROFILE_TABS`, so its key is added by hand.
 */
export type ProfileTabKey = (typeof PROFILE_TABS)[number]['key'] | typeof STORY_TAB_KEY;
export type GroupTabKey = (typeof GROUP_TABS)[number]['key'];

/**
 * For `GROUP_TABS` it gives `members`; undefined when the list is empty or all of it is disabled.
 */
export const firstEnabledTab = <Key extends string>(tabs: readonly SegmentedTab<Key>[]) =>
  tabs.find(({ disabled }) => !disabled)?.key;
