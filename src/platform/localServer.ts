/** An Android emulator's name for the computer that it runs on. */
export const localServer = 'http://10.0.2.2:8080';
