/*
 * Builds the action sheet for a story and carries out what is chosen there. The buttons depend on
 * whose story it is and on whether it has a photo or a video. Actions that change what is played
 * wait for the server first and then update the Playing state through setPlaying; those with
 * something to report return a notice, which tell receives as a promise. Forwarding leaves the
 * screen instead.
 */
import type { Dispatch, SetStateAction } from 'react';

import { useLateNotice, type Notice } from '@/bubble/menu/useLateNotice';
import { deleteChannelPost } from '@/channels/requests';
import { copyText } from '@/lib/copyText';
import { saveMedia } from '@/media/actions/mediaActions';
import { forwardRoute } from '@/messages/forwarding/params';
import type { BoxMedia } from '@/messages/types';
import type { Address } from '@/navigation/types';
import { REPORT_CATEGORIES, type ReportReason } from '@/people/reports/categories';
import { reportPost } from '@/people/reports/requests';
import { useAppDispatch } from '@/store/hooks';
import { useKeyboardSafeSheet, type ActionSheetButton } from '@/ui/sheet';

import { getStoryLink, setStoryAuthorHidden, setStoryNotify } from '../requests';
import type { StoryPost } from '../types';
import { authorHidden, notifySet, type Playing, storyDeleted } from './playing';

const AGAIN = 'Попробуйте ещё раз.';

/**
 * Looks at the first attachment alone. Any other type, or no attachment, gives null, and the menu
 * then has no button for saving.
 */
const mediaOf = ({ attachments: [first] }: StoryPost): BoxMedia | null =>
  first?.type === 'image' || first?.type === 'video' ? first : null;

/**
 * A notice is a title and a text. The text is empty unless access to the gallery was denied, the
 * one case in which the user can do something about it.
 */
const save = async (media: BoxMedia): Promise<Notice> => {
  const result = await saveMedia(media);
  if (result === 'ok') return ['Сохранено в галерею', ''];
  const isDenied = result === 'denied';
  return [
    'Не удалось сохранить',
    isDenied ? 'Нет доступа к галерее — разрешите его в настройках.' : '',
  ];
};

interface Options {
  isMine: boolean;
  /** The user is told of the author's new stories. */
  isFollowed: boolean;
  /**
   * Called with updaters here, since the user may have gone on to another story while a request
   * was under way.
   */
  setPlaying: Dispatch<SetStateAction<Playing>>;
  /** Puts another screen in this one's place. */
  replaceWith: (address: Address) => void;
}

/** What can be done with the story on the screen. Opens the menu. */
export const useStoryMenu = ({ isMine, isFollowed, setPlaying, replaceWith }: Options) => {
  const dispatch = useAppDispatch();
  const show = useKeyboardSafeSheet();
  const tell = useLateNotice();

  const remove = async (story: StoryPost): Promise<Notice | null> => {
    const { ok } = await dispatch(deleteChannelPost(story.id));
    // The story stays in the queue when the server refuses, and the user is told to try again.
    if (!ok) return ['Не удалось удалить', AGAIN];
    setPlaying((playing) => storyDeleted(playing, story));
    // No notice on success: the story makes room for the next one, which is enough to see.
    return null;
  };

  const setNotify = async (userId: number) => {
    // Asks for the opposite of what the menu showed, but stores what the server answers. Null
    // leaves the state as it was.
    const notify = await setStoryNotify(userId, !isFollowed);
    if (notify !== null) setPlaying((playing) => notifySet(playing, userId, notify));
  };

  const hide = async (userId: number) => {
    const isHidden = await setStoryAuthorHidden(userId, true);
    // Ends the playing only if this author is still in view; otherwise just their stories are
    // dropped.
    if (isHidden) setPlaying((playing) => authorHidden(playing, userId));
  };

  const copyLink = async (storyId: number): Promise<Notice> => {
    const link = await dispatch(getStoryLink(storyId));
    // A missing link and a failed copy give the same notice. After success the link itself is the
    // text of the notice.
    if (!link || !(await copyText(link))) return ['Не удалось получить ссылку', AGAIN];
    return ['Ссылка скопирована', link];
  };

  const report = async (storyId: number, reason: ReportReason): Promise<Notice> => {
    const { ok } = await dispatch(reportPost(storyId, reason));
    return [ok ? 'Жалоба отправлена' : 'Не удалось отправить жалобу', ''];
  };

  // Opens a second sheet in which each category is a button. The report is sent only once a reason
  // is chosen.
  const askWhy = (storyId: number) =>
    show(
      'Пожаловаться на историю',
      'Выберите причину',
      REPORT_CATEGORIES.map(({ reason, label }) => ({
        text: label,
        onPress: () => void tell(report(storyId, reason)),
      })),
    );

  return (story: StoryPost) => {
    const { id, authorId } = story;
    const media = mediaOf(story);
    // Conditions leave false or null in the list, which the filter below takes out before the
    // sheet is shown. One's own story can be deleted; somebody else's offers notifications, hiding
    // and reporting instead. Sending and copying the link are there for both.
    const buttons: (ActionSheetButton | false | null)[] = [
      isMine && {
        text: 'Удалить историю',
        style: 'destructive',
        icon: 'trash-2',
        onPress: () => void tell(remove(story)),
      },
      !isMine && {
        text: isFollowed ? 'Не уведомлять об историях' : 'Уведомлять об историях',
        icon: isFollowed ? 'bell-off' : 'bell',
        onPress: () => void setNotify(authorId),
      },
      !isMine && { text: 'Скрыть истории', icon: 'eye-off', onPress: () => void hide(authorId) },
      {
        text: 'Отправить',
        icon: 'send',
        // Goes through replaceWith, so it does nothing when the screen has lost the focus
        // meanwhile.
        onPress: () => replaceWith(forwardRoute({ postId: String(id) })),
      },
      { text: 'Копировать ссылку', icon: 'link', onPress: () => void tell(copyLink(id)) },
      media && {
        text: 'Сохранить в галерею',
        icon: 'download',
        onPress: () => void tell(save(media)),
      },
      !isMine && {
        text: 'Пожаловаться',
        style: 'destructive',
        icon: 'flag',
        onPress: () => askWhy(id),
      },
    ];
    show(
      undefined,
      undefined,
      buttons.filter((button) => !!button),
    );
  };
};
