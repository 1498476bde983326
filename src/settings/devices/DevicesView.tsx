/*
 * Lists the devices on which the user is signed in and ends their sessions, one by one or all but
 * this one. `useSessions` loads the list and supplies `reload`, which `useEnding` calls after each
 * attempt, so the rows follow the server's answer and are never edited locally. While an attempt
 * runs, `isBusy` disables all the ending buttons. Until there is a list, `NoSessions` stands in
 * its place.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';

import { keepTrying } from '@/lib/keepTrying';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import type { Change } from '@/store/change';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { untilLogout } from '@/store/sameSession';
import { useAnswer } from '@/store/useAnswer';
import { Card } from '@/ui/cards';
import { Button } from '@/ui/controls/Button';
import { EmptyNote } from '@/ui/layout/EmptyNote';
import { LoadingNote } from '@/ui/layout/LoadingNote';
import { useContentCap } from '@/ui/layout/Screen';
import { useActionSheet } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';
import { theme } from '@/ui/theme';

import { DeviceRow } from './DeviceRow';
import { loadSessions, revokeOtherSessions, revokeSession } from './requests';

interface DevicesViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

/** Where the user is signed in, and how to end that elsewhere. */
export function DevicesView({ embedded = false, onBack }: DevicesViewProps) {
  const column = useContentCap();
  const { sessions, hasFailed, reload } = useSessions();
  const { isBusy, endSession, endOthers } = useEnding(reload);
  return (
    <PaneOrScreen title="Устройства" embedded={embedded} onBack={onBack}>
      {sessions ? (
        <ScrollView contentContainerStyle={[column, styles.column]}>
          {sessions.some(({ current }) => !current) && (
            <Card>
              <Button
                kind="text"
                color="danger"
                icon="log-out"
                label="Завершить все другие сеансы"
                disabled={isBusy}
                onPress={endOthers}
              />
            </Card>
          )}
          <Card>
            {sessions.map((session, index) => (
              <DeviceRow
                key={session.uuid}
                session={session}
                divided={index > 0}
                disabled={isBusy}
                onEnd={() => endSession(session.uuid)}
              />
            ))}
          </Card>
        </ScrollView>
      ) : (
        <NoSessions hasFailed={hasFailed} onRetry={reload} />
      )}
    </PaneOrScreen>
  );
}

/**
 * The connection state is in the effect's dependencies only to start the loading afresh when it
 * changes; `reload` itself doesn't take it.
 */
const useSessions = () => {
  const isConnected = useAppSelector(selectIsConnected);
  const { answer: sessions, hasFailed, reload } = useAnswer(loadSessions);
  // Without a connection it waits for one, and says so in the end.
  useEffect(() => keepTrying(reload), [reload, isConnected]);
  return { sessions, hasFailed, reload };
};

/** One after the other, each with the user's word for it and a new look at what is left. */
const useEnding = (reload: () => Promise<unknown>) => {
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  const [isBusy, setBusy] = useState(false);

  // Runs one confirmed revocation from start to finish. `isSameSession` is taken before the
  // request and asked after it: if the user has logged out meanwhile, neither the sheet nor the
  // reload may follow.
  const end = async (revocation: Change, failure: string) => {
    const isSameSession = untilLogout();
    setBusy(true);
    const { ok } = await dispatch(revocation);
    if (!isSameSession()) return;
    if (!ok) showSheet(failure);
    // Also after a failure, because a session may have ended although its confirmation didn't
    // arrive. The flag is cleared only after the reload, so nobody presses a button beside a row
    // that is already out of date.
    await reload();
    setBusy(false);
  };
  // Nothing is dispatched before the destructive button is pressed; cancelling leaves the list and
  // the flag as they were.
  const confirm = (title: string, message: string, text: string, onPress: () => void) =>
    showSheet(title, message, [{ text, style: 'destructive', onPress }, CANCEL]);

  return {
    isBusy,
    endSession: (uuid: string) =>
      confirm(
        'Завершить сеанс?',
        'Устройство немедленно выйдет из аккаунта.',
        'Завершить',
        () => void end(revokeSession(uuid), 'Не удалось завершить сеанс'),
      ),
    endOthers: () =>
      confirm(
        'Завершить все другие сеансы?',
        'Все устройства, кроме этого, немедленно выйдут из аккаунта.',
        'Завершить все',
        () => void end(revokeOtherSessions(), 'Не удалось завершить сеансы'),
      ),
  };
};

/**
 * Shown only while there is no list. Failure offers a retry through the same `reload` that the
 * effect uses; otherwise loading is taken to be under way.
 */
function NoSessions({ hasFailed, onRetry }: { hasFailed: boolean; onRetry: () => void }) {
  return hasFailed ? (
    <EmptyNote isAlone icon="smartphone" title="Не удалось загрузить устройства">
      <Button label="Повторить" onPress={onRetry} />
    </EmptyNote>
  ) : (
    <LoadingNote isAlone />
  );
}

const { space } = theme;

const styles = StyleSheet.create({ column: { gap: space.lg, padding: space.lg } });
