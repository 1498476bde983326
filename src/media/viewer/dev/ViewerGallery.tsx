/*
 * A screen for trying out the viewer: a grid of tiles, each opening MediaViewer at its own index.
 * The items come from the route's parameter or, without one, from the samples. `open` alone
 * decides whether the viewer is rendered, and closing sets it back to null.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';

import { Picture } from '@/platform/Picture';
import { Pressable } from '@/platform/Pressable';
import { Screen } from '@/ui/layout/Screen';
import { theme } from '@/ui/theme';

import type { MediaItem } from '../../mediaItem';
import { MediaViewer } from '../MediaViewer';

/**
 * Neither video has an address, so these lead to the poster and to the bare icon, and no player
 * starts.
 */
const SAMPLES: MediaItem[] = [
  { type: 'image', url: '/media/photo/lake-sunset-1200x900.png' },
  { type: 'image', url: '/media/photo/misty-mountains-900x1200.png' },
  { type: 'video', url: null, imageUrl: '/media/photo/sea-sail-1200x900.png' },
  { type: 'video', url: null },
  { type: 'image', url: '/media/gone.png' },
];

/** The viewer by itself, with what the page's address names in `items`. */
export function ViewerGallery() {
  const { items: named } = useLocalSearchParams<{ items?: string }>();
  // Parsed on the first render only, so a parameter that changes later has no effect while the
  // screen stays mounted. It has to be a JSON array of media items; text that doesn't parse throws
  // here.
  const [items] = useState<MediaItem[]>(() => (named ? JSON.parse(named) : SAMPLES));
  // Compared with null and not by truth, since 0 is the first tile.
  const [open, setOpen] = useState<number | null>(null);
  return (
    <Screen edges={['top']}>
      <ScrollView contentContainerStyle={styles.tiles}>
        {items.map((item, index) => (
          <Pressable
            key={index}
            accessibilityRole="imagebutton"
            accessibilityLabel={`Открыть ${index + 1}`}
            onPress={() => setOpen(index)}
            style={styles.tile}
          >
            <Picture
              uri={(item.type === 'image' ? item.url : item.imageUrl) ?? ''}
              onError={() => {}}
              style={styles.tile}
            />
          </Pressable>
        ))}
      </ScrollView>
      {open !== null && (
        <MediaViewer items={items} initialIndex={open} onClose={() => setOpen(null)} />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.space.xs },
  tile: { width: 96, height: 96, backgroundColor: theme.color.border },
});
