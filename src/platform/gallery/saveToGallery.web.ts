export const mayAddToGallery = async () => true;

/** The browser's downloads take the gallery's place. */
export const saveToGallery = async (uri: string, name: string) => {
  const link = document.createElement('a');
  link.href = uri;
  link.download = name;
  link.click();
};
