/*
 * Lets the user write a caption for a picked photo or video, choose its audience and publish it.
 * The draft comes from the route parameters; media and caption are checked on each render for a
 * reason not to publish, and `usePublishing` sends the story, reports progress, and then leaves or
 * shows the failure. Replacing the media leads back to the gallery with caption and audience in
 * the parameters, so that they return with the next pick. While a story is on its way, the form is
 * locked.
 */
import { useIsFocused, useNavigation, useRouter } from 'expo-router';
import { type ComponentRef, useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { releaseOwnedCopy } from '@/media/uploads/assets';
import { isHandedOver } from '@/navigation/handedOver';
import { pushNext } from '@/navigation/openAboveTabs';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { useLeave } from '@/navigation/useLeave';
import { useParams } from '@/navigation/useParams';
import { ScrollView } from '@/platform/lists/ScrollView';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { KeyboardArea } from '@/platform/typing/KeyboardArea';
import { useWindowSize } from '@/platform/windowSize';
import { useAppDispatch } from '@/store/hooks';
import { HeaderButton } from '@/ui/controls';
import { FormField } from '@/ui/controls/FormField';
import { useExpanded } from '@/ui/layout/breakpoint';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { useIsThere } from '@/ui/useIsThere';
import { useOneAtATime } from '@/ui/useOneAtATime';
import { useStoredChoice } from '@/ui/useStoredChoice';

import { AudienceChoice } from './AudienceChoice';
import { publish, type Story } from './publish';
import {
  captionLeft,
  decodeStoryMedia,
  DEFAULT_STORY_AUDIENCE,
  isStoryAudience,
  showsCounter,
  storyBlockReason,
  storyBlockText,
  type StoryDraft,
} from './storyMedia';
import { StoryPreview } from './StoryPreview';

/** The last step towards a story: its caption, and who may see it. */
export function NewStoryScreen() {
  const draft = useParams() as StoryDraft;
  // Decoded only if `isHandedOver` accepts the parameter. Otherwise the screen goes on with null,
  // and the preview offers to pick a file.
  const media = isHandedOver(draft.media ?? '') ? decodeStoryMedia(draft.media) : null;
  // Only the first value counts: a later change of the parameter doesn't overwrite what has been
  // typed.
  const [caption, setCaption] = useState(draft.caption ?? '');
  const [audience, setAudience] = useAudience(draft.audience);
  const { send, progress } = usePublishing(draft.media);
  const replace = useReplacing();
  const { width, height } = useWindowSize();
  // Also on a phone that lies on its side, where the preview would fill the screen.
  const isWide = useExpanded() || width > height;
  const { list, captionPlace, showCaption } = useCaptionInSight();

  const blockReason = storyBlockReason(media, caption);
  // Still true after a success until the screen is left, since `progress` stays a number then.
  // This keeps the same story from being sent twice.
  const isFixed = progress !== null;

  return (
    <PaneOrScreen
      title="Новая история"
      right={
        <HeaderButton
          label={isFixed ? `Отправка ${progress}%` : 'Опубликовать'}
          accessibilityLabel="Опубликовать историю"
          disabled={isFixed || blockReason !== null}
          onPress={() => {
            // The button is disabled in these cases already; the check also narrows `media` to
            // non-null for `send`.
            if (media && !blockReason) void send({ media, caption, audience });
          }}
        />
      }
    >
      <KeyboardArea>
        <ScrollView
          ref={list}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[styles.content, isWide && styles.columns]}
        >
          <View style={isWide && styles.narrow}>
            <StoryPreview
              media={media}
              isFixed={isFixed}
              onReplace={() => {
                // The file isn't among the parameters for the gallery, so its copy is given up
                // here.
                if (media) releaseOwnedCopy(media.asset);
                replace({ caption, audience });
              }}
            />
          </View>
          <View style={[styles.form, isWide && styles.rest]} onLayout={captionPlace}>
            <View>
              <FormField
                accessibilityLabel="Подпись к истории"
                placeholder="Добавьте подпись…"
                value={caption}
                onChangeText={setCaption}
                onFocus={showCaption}
                editable={!isFixed}
                multiline
                style={styles.caption}
              />
              {showsCounter(caption) && (
                <Text
                  variant="caption"
                  color={captionLeft(caption) < 0 ? 'danger' : 'textMuted'}
                  style={styles.counter}
                >
                  {captionLeft(caption)}
                </Text>
              )}
            </View>
            {blockReason && blockReason !== 'no-media' && (
              <Text role="alert" variant="preview" color="danger" style={styles.notice}>
                {storyBlockText(blockReason)}
              </Text>
            )}
            <AudienceChoice chosen={audience} isFixed={isFixed} onChoose={setAudience} />
          </View>
        </ScrollView>
      </KeyboardArea>
    </PaneOrScreen>
  );
}

/** As it was chosen last on this device. */
const useAudience = (initial: unknown) => {
  // Held in state so that `useStoredChoice` gets the same object on each render. An audience in
  // the draft that isn't valid gives way to the default.
  const [choice] = useState(() => ({
    key: 'story.audience',
    initial: isStoryAudience(initial) ? initial : DEFAULT_STORY_AUDIENCE,
    isValid: isStoryAudience,
    tag: 'story.audience',
  }));
  return useStoredChoice(choice);
};

/** `media` as it was handed over; `progress` in whole per cent, null while nothing is under way. */
const usePublishing = (media = '') => {
  const dispatch = useAppDispatch();
  const show = useKeyboardSafeSheet();
  const leave = useLeave();
  const isFocused = useIsFocused();
  const [percent, setPercent] = useState(0);
  const [isPublished, setPublished] = useState(false);
  const isThere = useIsThere();
  // An effect event calls the latest `leave` without being a dependency, so a new `leave` doesn't
  // run the effect again.
  const leaveNow = useEffectEvent(leave);
  // Under another screen it waits until the user is back.
  useEffect(() => {
    if (isPublished && isFocused) leaveNow();
  }, [isPublished, isFocused]);

  const [send, isSending] = useOneAtATime(async (story: Story) => {
    dismissKeyboard();
    // Another try starts from 0 and not from where the failed one stopped.
    setPercent(0);
    // Gives 'published', 'dropped' or an object with a title and a message. A dropped story ends
    // silently, without a sheet or a way back. A fraction of 0.374 is shown as 37 per cent.
    const result = await dispatch(
      publish(story, (fraction) => setPercent(Math.round(fraction * 100))),
    );
    if (result === 'published') setPublished(true);
    else if (result !== 'dropped') {
      // Those who have gone on meanwhile think that the story is out.
      const { caption, audience } = story;
      // `media` is the parameter in its encoded form, not the decoded `story.media`, so the
      // reopened screen can decode it once more.
      const params = { media, caption, audience };
      const reopen = () => pushNext({ pathname: '/(app)/new-story', params });
      const wayBack = [{ text: 'Вернуться к истории', onPress: reopen }, CANCEL];
      // `undefined` leaves out the way back, which is of use only to those who have gone on.
      show(result.title, result.message, isThere.current ? undefined : wayBack);
    }
  });
  // After a failure both flags are false and this is null again, which opens the form for another
  // try.
  return { send, progress: isSending || isPublished ? percent : null };
};

/** Back to the gallery, which brings along what is written here. */
const useReplacing = () => {
  const router = useRouter();
  const navigation = useNavigation();
  return (draft: StoryDraft) => {
    // A second tap during the transition finds the screen without focus and must not navigate
    // again.
    if (!navigation.isFocused()) return;
    // Takes the place of this screen, so that going to and fro between the two steps doesn't pile
    // up screens.
    router.replace({ pathname: '/(app)/story-gallery', params: { ...draft } });
  };
};

/** The field lies where the keyboard comes. */
const useCaptionInSight = () => {
  const list = useRef<ComponentRef<typeof ScrollView>>(null);
  // Where the form begins in the scrolled content, as of its last layout. It is a ref because
  // nothing drawn depends on it.
  const top = useRef(0);
  return {
    list,
    captionPlace: ({ nativeEvent }: { nativeEvent: { layout: { y: number } } }) => {
      top.current = nativeEvent.layout.y;
    },
    // Stops one `space.lg` short of the form: with the form at 420 and a gap of, say, 16, it
    // scrolls to 404.
    showCaption: () => list.current?.scrollTo({ y: top.current - theme.space.lg, animated: true }),
  };
};

/**
 * The fixed theme is enough here: these styles are made once, when the module loads, and take only
 * sizes from it.
 */
const { space, layout } = theme;

const styles = StyleSheet.create({
  content: {
    width: '100%',
    maxWidth: layout.content,
    alignSelf: 'center',
    gap: space.lg,
    padding: space.lg,
  },
  columns: { flexDirection: 'row', gap: space.xl, paddingTop: space.xl },
  narrow: { width: 300 },
  form: { gap: space.lg },
  rest: { flex: 1 },
  caption: { minHeight: 88, paddingVertical: space.md, textAlignVertical: 'top' },
  notice: { marginHorizontal: space.lg },
  counter: { marginTop: space.xs, textAlign: 'right' },
});
