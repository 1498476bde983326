import { blobAt } from './blobFiles';
import type { UploadOptions } from './uploadFile';

const bodyOf = (file: Blob, { fieldName, mimeType, name, parameters = {} }: UploadOptions) => {
  // A slice is no copy. Without a type, the browser adds no header that the address isn't signed for.
  if (!fieldName) return file.slice();
  const form = new FormData();
  for (const [key, value] of Object.entries(parameters)) form.append(key, value);
  form.append(fieldName, file.slice(0, file.size, mimeType), name ?? 'upload');
  return form;
};

/** The browser reads the file piece by piece as it sends it. */
export const uploadFile = async (address: string, uri: string, options: UploadOptions) => {
  const body = bodyOf(await blobAt(uri), options);
  const { method, headers = {}, onProgress } = options;
  return new Promise<{ status: number; body: string }>((resolve, reject) => {
    // `fetch` tells nothing about how much has been sent.
    const request = new XMLHttpRequest();
    request.open(method, address);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    if (onProgress) request.upload.onprogress = ({ loaded, total }) => onProgress(loaded, total);
    request.onload = () => resolve({ status: request.status, body: request.responseText });
    request.onerror = () => reject(new Error('upload failed'));
    request.onabort = () => reject(new Error('upload cancelled'));
    request.send(body);
  });
};
