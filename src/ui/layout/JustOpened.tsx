import { useEffect, useRef, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/** Taps that follow each other faster are one haste. */
const PAUSE_MS = 300;

/** Whoever taps twice to open something means the screen before: what has just opened takes touches after a pause. */
export function JustOpened({ children }: { children: ReactNode }) {
  const [isTaking, setTaking] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const wait = () => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setTaking(true), PAUSE_MS);
  };
  useEffect(() => {
    wait();
    return () => clearTimeout(timer.current);
  }, []);
  return (
    <View style={styles.fill}>
      {children}
      {!isTaking && <View style={StyleSheet.absoluteFill} onTouchStart={wait} />}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
