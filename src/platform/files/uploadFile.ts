import { File, UploadType } from 'expo-file-system';

export interface UploadOptions {
  method: 'POST' | 'PUT';
  /** Sends a form with the file in this field; without one, the file is the whole body. */
  fieldName?: string;
  mimeType?: string;
  /** Of the file in the form. The phone takes the file's own. */
  name?: string;
  /** Further fields of the form. */
  parameters?: Record<string, string>;
  headers?: Record<string, string>;
  onProgress?: (sent: number, total: number) => void;
}

/** Streams the file from the disk. Fails when no answer comes. */
export const uploadFile = async (address: string, uri: string, options: UploadOptions) => {
  const { method, fieldName, mimeType, parameters, headers, onProgress } = options;
  const { status, body } = await new File(uri).upload(address, {
    httpMethod: method,
    uploadType: fieldName ? UploadType.MULTIPART : UploadType.BINARY_CONTENT,
    fieldName,
    mimeType,
    parameters,
    headers,
    onProgress: onProgress && (({ bytesSent, totalBytes }) => onProgress(bytesSent, totalBytes)),
  });
  return { status, body };
};
