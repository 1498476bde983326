import { createContext, useEffect, useState } from 'react';
import { AppState } from 'react-native';

/** When the present day began. */
const today = () => new Date().setHours(0, 0, 0, 0);

/** Rows say "yesterday" and the like, so they have to hear when a new day begins. */
export const TodayContext = createContext(0);

export const useToday = () => {
  const [day, setDay] = useState(today);
  useEffect(() => {
    const look = () => setDay(today());
    // A timer until midnight would stand still while the phone sleeps.
    const timer = setInterval(look, 60_000);
    const subscription = AppState.addEventListener('change', look);
    return () => {
      clearInterval(timer);
      subscription.remove();
    };
  }, []);
  return day;
};
