import { BubbleMenu } from '@/bubble/menu/BubbleMenu';
import type { Menu } from '@/bubble/menu/useMenus';
import { decodeEntities } from '@/messages/decodeEntities';
import type { Message } from '@/messages/types';

const textOf = ({ text }: Message) => decodeEntities(text) || 'Пост';

/** The open menu of a post. It goes over the whole feed. */
export const PostMenu = ({ menu }: { menu: Menu }) => <BubbleMenu menu={menu} textOf={textOf} />;
