import { notice } from '@/lib/request';
import { atLogout } from '@/store/sameSession';

/** Whose presence the server is asked for; it forgets them with every connection. */
const watched = new Set<number>();

const ask = (userIds: number[]) => {
  if (userIds.length) notice('subscribeOnline', { data: userIds });
};

/** The answers come as events for as long as the connection lasts. */
export const subscribeOnline = (userIds: number[]) => {
  const people = userIds.filter((id) => id > 0);
  for (const id of people) watched.add(id);
  ask(people);
};

export const resubscribeOnline = () => ask([...watched]);

export const clearOnlineSubscriptions = () => watched.clear();
atLogout('online', clearOnlineSubscriptions);
