/** A browser keeps its permissions beside the address, where no page can lead. */
export const openAppSettings = async () => {};
