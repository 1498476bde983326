import { requireNativeModule } from 'expo';

interface CallProximity {
  setProximityScreenOff(isOn: boolean): void;
}

let proximity: CallProximity | undefined;

/** While it is on, the screen is dark whenever something is close to it. A module of our own. */
export const setScreenOffByProximity = (isOn: boolean) => {
  proximity ??= requireNativeModule<CallProximity>('CallProximity');
  proximity.setProximityScreenOff(isOn);
};
