/*
 * Draws a name in up to two lines and, unless the detail is missing, null or empty, one muted line
 * beneath it.
 */
import { Text } from '@/ui/text';

interface PhotoCaptionProps {
  name: string;
  detail?: string | null;
}

/** Says on the open photo whose it is. */
export function PhotoCaption({ name, detail }: PhotoCaptionProps) {
  return (
    <>
      <Text variant="h" weight="bold" color="onMedia" numberOfLines={2}>
        {name}
      </Text>
      {!!detail && (
        <Text color="onMediaMuted" numberOfLines={1}>
          {detail}
        </Text>
      )}
    </>
  );
}
