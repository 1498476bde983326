import type { CameraVideoOutput } from 'react-native-vision-camera';

import type { Recording } from './camera.types';
import { discardFile } from '../files/localFiles';

export const startRecording = async (
  output: CameraVideoOutput,
  maxSeconds: number,
): Promise<Recording> => {
  const recorder = await output.createRecorder({ maxDuration: maxSeconds });
  const uri = `file://${recorder.filePath}`;
  let end = { finish: () => {}, fail: (error: unknown) => {} };
  const finished = new Promise<string>((resolve, reject) => {
    end = { finish: () => resolve(uri), fail: reject };
  });
  // What is left of a recording that broke can't be played.
  finished.catch(() => discardFile(uri)).catch(() => {});

  try {
    await new Promise<void>((resolve, reject) => {
      let hasBegun = false;
      const begin = () => {
        hasBegun = true;
        resolve();
      };
      // A camera that has been stopped meanwhile never tells that it began, only that it has finished.
      const finish = () => (hasBegun ? end.finish() : reject(new Error('The camera was stopped')));
      recorder.startRecording(finish, end.fail).then(begin, reject);
    });
  } catch (error) {
    end.fail(error);
    throw error;
  }
  return {
    finished,
    // It refuses when something else has ended it already.
    stop: () => void recorder.stopRecording().catch(() => {}),
  };
};
