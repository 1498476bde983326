/** React Native's browser version spreads with this; the original describes every property to the engine. */
export default Object.assign;
