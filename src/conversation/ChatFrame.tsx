import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { OnScreenMessagesContext } from '@/bubble/onScreen/registry';
import { useOnScreenMessages } from '@/bubble/onScreen/useOnScreenMessages';
import { BlurBackdrop, BlurScene } from '@/platform/blur';
import { KeyboardArea } from '@/platform/typing/KeyboardArea';
import { ChatWallpaper } from '@/ui/layout/ChatWallpaper';
import { Covered } from '@/ui/layout/Covered';

interface ChatFrameProps {
  /** Floats above the list. */
  header: ReactNode;
  /** Between the header and the list, which goes on behind the header when there are none. */
  bars: ReactNode;
  /** Keeps the bars, or what else stands there, clear of the header; 0 without any. */
  barsTop: number;
  /** The list, and the band at the bottom. */
  children: ReactNode;
  /** Over all of it. */
  above: ReactNode;
  /** Something there hides the rest. */
  isCovered: boolean;
}

/** How the screen of a chat and that of a channel are put together. */
export function ChatFrame({ header, bars, barsTop, children, above, isCovered }: ChatFrameProps) {
  const onScreen = useOnScreenMessages();
  return (
    <OnScreenMessagesContext value={onScreen}>
      <View style={styles.fill}>
        <Covered isCovered={isCovered}>
          <BlurScene>
            <BlurBackdrop style={styles.fill}>
              {/* A blur can't lie in what it blurs: the band at the bottom blurs the wallpaper alone. */}
              <BlurScene>
                <BlurBackdrop style={StyleSheet.absoluteFill}>
                  <ChatWallpaper />
                </BlurBackdrop>
                {barsTop > 0 && <View style={{ height: barsTop }} />}
                {bars}
                <KeyboardArea>{children}</KeyboardArea>
              </BlurScene>
            </BlurBackdrop>
            {header}
          </BlurScene>
        </Covered>
        {above}
      </View>
    </OnScreenMessagesContext>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
