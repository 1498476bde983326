/*
 * Draws one contact as a row, with the picture, the name and the presence, which it reads from the
 * store by itself. The parent thus passes only the contact and a handler, and memo can skip rows
 * whose props are the same.
 */
import { memo } from 'react';
import { View } from 'react-native';

import { useAppSelector } from '@/store/hooks';
import { Avatar, OnlineDot } from '@/ui/controls';
import { formatLastSeen } from '@/ui/format/time';

import { RESULT_PICTURE, ResultRow } from '../search/ResultRow';
import type { User } from '../types';

interface ContactRowProps {
  contact: User;
  onPress: (userId: number) => void;
}

export const ContactRow = memo(function ContactRow({ contact, onPress }: ContactRowProps) {
  const { id, name, avatar } = contact;
  // Each selector picks the value of this id alone, so a change in somebody else's presence
  // doesn't render this row again.
  const isOnline = useAppSelector(({ presence }) => !!presence.online.get(id));
  const lastSeen = useAppSelector(({ presence }) => presence.lastSeen.get(id));
  return (
    <ResultRow
      picture={
        <View>
          <Avatar uri={avatar} name={name} size={RESULT_PICTURE} />
          {isOnline && <OnlineDot />}
        </View>
      }
      title={name || `Пользователь ${id}`}
      subtitle={isOnline ? 'в сети' : formatLastSeen(lastSeen)}
      subtitleColor={isOnline ? 'online' : undefined}
      onPress={() => onPress(id)}
    />
  );
});
