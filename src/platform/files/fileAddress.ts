import Constants from 'expo-constants';

import { localServer } from '../localServer';

const server: string = Constants.expoConfig?.extra?.socketUrl || localServer;

/** Servers may name a file by its path alone; here that would be one of the app's own. */
export const fileAddress = (address: string) =>
  address.startsWith('/') ? server + address : address;
