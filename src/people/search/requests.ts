import { searchBotsByHandle } from '@/bots/requests';

import { searchUsers, searchUsersByHandle } from '../requests';
import { botSearchPrefix, handlePrefix, isHandleQuery } from './rules';

/** By name, or by handle when the text begins with "@". */
export const searchPeople = (query: string) =>
  isHandleQuery(query) ? searchUsersByHandle(handlePrefix(query)) : searchUsers(query);

export const searchBots = (query: string) => searchBotsByHandle(botSearchPrefix(query));
