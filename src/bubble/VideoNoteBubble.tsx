import { useState } from 'react';
import { StyleSheet } from 'react-native';

import { theme } from '@/ui/theme';

import { BubbleFrame } from './BubbleFrame';
import type { BubbleProps } from './MessageBubble';
import { VideoNote } from './parts/Clips';
import { MetaPill } from './parts/Meta';
import { useGrowthEnd } from './useGrowthEnd';

/** A video note alone: it has no bubble, and grows while it plays. */
export function VideoNoteBubble(props: BubbleProps) {
  const [isGrown, setIsGrown] = useState(false);
  const growing = {
    ...useGrowthEnd(props.growth),
    getGrowBounds: props.growth?.getGrowBounds,
    onGrownChange: setIsGrown,
  };
  return (
    <BubbleFrame {...props} look="bare" isWide={isGrown}>
      <VideoNote {...props} growing={growing} />
      <MetaPill {...props} style={[styles.pill, isGrown && styles.centered]} />
    </BubbleFrame>
  );
}

const styles = StyleSheet.create({
  pill: { alignSelf: 'flex-end', marginTop: theme.space.xs },
  centered: { alignSelf: 'center' },
});
