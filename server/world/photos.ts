/** The newest photo comes first, and an earlier one that is chosen again moves there. */
export const withPhoto = (photos: string[], photo: string) => [
  photo,
  ...photos.filter((known) => known !== photo),
];

/** Whether it can be the address of an uploaded photo. */
export const isPhotoAddress = (text: string) => /^(https?:\/)?\//.test(text);
