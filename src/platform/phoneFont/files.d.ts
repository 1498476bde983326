declare module '*.ttf' {
  /** The asset's number for `expo-asset`. */
  const file: number;
  export default file;
}
