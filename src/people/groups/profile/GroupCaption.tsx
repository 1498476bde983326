/*
 * Draws a group's name in at most two lines, with the text about its people below unless that is
 * null.
 */
import { Text } from '@/ui/text';

interface GroupCaptionProps {
  name: string;
  people: string | null;
}

/** On the open photo. */
export function GroupCaption({ name, people }: GroupCaptionProps) {
  return (
    <>
      <Text variant="h" weight="bold" color="onMedia" numberOfLines={2}>
        {name}
      </Text>
      {people && <Text color="onMediaMuted">{people}</Text>}
    </>
  );
}
