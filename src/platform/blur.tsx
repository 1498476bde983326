import MaskedView from '@react-native-masked-view/masked-view';
import { BlurTargetView, BlurView } from 'expo-blur';
import { LinearGradient } from 'expo-linear-gradient';
import {
  createContext,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  type ReactNode,
  type RefObject,
} from 'react';
import { Platform, StyleSheet, View, type ViewProps } from 'react-native';

import type { BlurProps } from './blur.types';

// Older systems blur too slowly to scroll behind it.
const CAN_BLUR = Number(Platform.Version) >= 31;

interface Scene {
  target: RefObject<View | null>;
  setTarget: (view: View | null) => void;
}

const SceneContext = createContext<Scene | null>(null);

/** Android blurs one view that it is told: put what lies behind into a `BlurBackdrop`, blurs beside it. */
export function BlurScene({ children }: { children: ReactNode }) {
  const [view, setTarget] = useState<View | null>(null);
  // A new record for a new view, since a blur looks at its target again only then.
  const scene = useMemo(() => ({ target: { current: view }, setTarget }), [view]);
  return <SceneContext value={scene}>{children}</SceneContext>;
}

export function BlurBackdrop(props: ViewProps) {
  const setTarget = useContext(SceneContext)?.setTarget;
  const view = useRef<View>(null);
  useLayoutEffect(() => {
    setTarget?.(view.current);
    return () => setTarget?.(null);
  }, [setTarget]);
  return <BlurTargetView {...props} ref={view} />;
}

/** Fills its parent with a blur of the backdrop; without one, with the plain `fill`. */
export function Blur({ intensity, tint, fill, fade, fadeLength }: BlurProps) {
  const target = useContext(SceneContext)?.target;
  const blur =
    CAN_BLUR && target?.current ? (
      <BlurView
        blurMethod="dimezisBlurViewSdk31Plus"
        blurTarget={target}
        intensity={intensity}
        tint={tint}
        style={StyleSheet.absoluteFill}
      />
    ) : (
      <View style={[StyleSheet.absoluteFill, { backgroundColor: fill }]} />
    );
  if (!fade) return blur;

  return (
    <MaskedView
      style={StyleSheet.absoluteFill}
      maskElement={
        <View style={{ flex: 1, flexDirection: fade === 'top' ? 'column' : 'column-reverse' }}>
          <LinearGradient
            colors={fade === 'top' ? ['transparent', 'black'] : ['black', 'transparent']}
            style={{ height: fadeLength }}
          />
          <View style={{ flex: 1, backgroundColor: 'black' }} />
        </View>
      }
    >
      {blur}
    </MaskedView>
  );
}
