/** Browsers without a share sheet refuse. One that was closed without a choice fails, too, but has done its work. */
export const shareText = async (text: string) => {
  try {
    await navigator.share({ text });
  } catch (error) {
    if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
  }
};
