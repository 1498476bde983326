/*
 * Shows the form for a report: one reason from a fixed list, a comment field when the reason is
 * 'other', and a button that sends. What is reported comes from the route's parameters; `reportOn`
 * makes a request of them, or null. After a success the screen closes, and after a failure it
 * stays with the choice and the text intact, so that the user can try again. A message tells the
 * result either way.
 */
import { type ComponentRef, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { useLeave } from '@/navigation/useLeave';
import { useParams } from '@/navigation/useParams';
import { ScrollView } from '@/platform/lists/ScrollView';
import { Pressable } from '@/platform/Pressable';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { KeyboardArea } from '@/platform/typing/KeyboardArea';
import { useAppDispatch } from '@/store/hooks';
import { untilLogout } from '@/store/sameSession';
import { Card, FormLine } from '@/ui/cards';
import { Icon } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { Screen } from '@/ui/layout/Screen';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import {
  REPORT_CATEGORIES,
  REPORT_COMMENT_MAX,
  reportCommentFor,
  type ReportReason,
} from './categories';
import { reportOn } from './reportOn';

/** Tells the moderators what is wrong with a message, a post, a person, a group or a channel. */
export function ReportScreen() {
  const dispatch = useAppDispatch();
  const styles = useThemedStyles(createStyles);
  const show = useKeyboardSafeSheet();
  const leave = useLeave();
  const target = useParams();
  const list = useRef<ComponentRef<typeof ScrollView>>(null);
  // Null until the user picks one; there is no preset, and the button stays disabled meanwhile.
  const [reason, setReason] = useState<ReportReason | null>(null);
  // Outlives a change of reason: text typed under 'other' is there again when the user returns to
  // it, and `reportCommentFor` leaves it out for the other reasons.
  const [comment, setComment] = useState('');
  const [isSending, setSending] = useState(false);

  const submit = async () => {
    // Keeps a second press from sending the report twice, and narrows `reason` for the calls
    // below.
    if (!reason || isSending) return;
    dismissKeyboard();
    setSending(true);
    // Has to be taken before the request, to speak of the session in which the report was sent.
    const isSignedIn = untilLogout();
    const report = reportOn(target, reason, reportCommentFor(reason, comment));
    // Parameters that name nothing give null. Nothing is sent then, and the user gets the same
    // message as after a refusal.
    const isTaken = report !== null && (await dispatch(report)).ok;
    // Comes before the check of the session, so the button stops being busy whichever way the
    // function ends.
    setSending(false);
    // After a logout during the wait, neither the navigation nor the message concerns whoever is
    // there now.
    if (!isSignedIn()) return;
    if (isTaken) leave();
    show(isTaken ? 'Жалоба отправлена' : 'Не удалось отправить жалобу');
  };

  /** It comes below all reasons, where the keyboard soon takes the room. */
  const showComment = () => {
    // Runs on both events because either can push the field out of sight: the content grows when
    // the comment card appears or its text wraps, and the visible area shrinks when the keyboard
    // opens. With another reason chosen the list stays where the user scrolled it.
    if (reason === 'other') list.current?.scrollToEnd();
  };

  return (
    <Screen>
      <KeyboardArea>
        <ScrollView
          ref={list}
          onLayout={showComment}
          onContentSizeChange={showComment}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={styles.content}
        >
          <Text muted>Выберите причину жалобы. Её увидят модераторы.</Text>
          <Card>
            <View role="radiogroup">
              {REPORT_CATEGORIES.map((category, index) => (
                <Reason
                  key={category.reason}
                  label={category.label}
                  isChosen={category.reason === reason}
                  isFirst={index === 0}
                  onPress={() => setReason(category.reason)}
                />
              ))}
            </View>
          </Card>
          {reason === 'other' && (
            <Card>
              <FormLine
                accessibilityLabel="Комментарий к жалобе"
                value={comment}
                onChangeText={setComment}
                placeholder="Опишите проблему (необязательно)"
                maxLength={REPORT_COMMENT_MAX}
                multiline
              />
            </Card>
          )}
        </ScrollView>
        <View style={styles.bottom}>
          <Button
            label="Отправить"
            accessibilityLabel="Отправить жалобу"
            onPress={submit}
            disabled={!reason}
            busy={isSending}
          />
        </View>
      </KeyboardArea>
    </Screen>
  );
}

/**
 * `isFirst` only leaves out the line above the row.
 */
interface ReasonProps {
  label: string;
  isChosen: boolean;
  isFirst: boolean;
  onPress: () => void;
}

/**
 * Holds no state of its own: the screen compares each category with its `reason`, so at most one
 * row is checked. Pressing the checked row sets the same reason again, so a choice can be changed
 * but not taken back.
 */
function Reason({ label, isChosen, isFirst, onPress }: ReasonProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      role="radio"
      aria-checked={isChosen}
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Icon
        name={isChosen ? 'check-circle' : 'circle'}
        size={22}
        color={isChosen ? 'accent' : 'textMuted'}
      />
      <View style={[styles.label, !isFirst && styles.divided]}>
        <Text>{label}</Text>
      </View>
    </Pressable>
  );
}

/**
 * The dividing line belongs to the label, not to the row, so it starts beside the icon. The
 * label's minimum height also sets that of the row, which still grows with a label of several
 * lines.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    content: { gap: space.lg, padding: space.lg },
    row: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingStart: space.lg },
    pressed: { backgroundColor: color.overlay },
    label: { flex: 1, minHeight: 48, justifyContent: 'center', paddingVertical: space.sm },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: color.border },
    bottom: { padding: space.lg, paddingTop: space.sm },
  });
