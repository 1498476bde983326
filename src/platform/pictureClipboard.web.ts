/** Puts the picture at the address on the clipboard, where browsers take only PNG. */
export const copyPicture = (address: string) =>
  navigator.clipboard.write([new ClipboardItem({ 'image/png': pngOf(address) })]);

const pngOf = async (address: string) => {
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`${answer.status} for a picture to copy`);
  const picture = await createImageBitmap(await answer.blob());
  const canvas = document.createElement('canvas');
  canvas.width = picture.width;
  canvas.height = picture.height;
  canvas.getContext('2d')?.drawImage(picture, 0, 0);
  return new Promise<Blob>((resolve, reject) =>
    canvas.toBlob((png) => (png ? resolve(png) : reject(new Error('No PNG made')))),
  );
};
