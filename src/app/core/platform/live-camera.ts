import { Service } from '@angular/core';

/**
 * Shows the picture of the back camera in a page: `video.srcObject = await this.camera.open()`. To take a
 * photo or scan a barcode, use `FileProvider`.
 */
@Service()
export class LiveCamera {
  /** Fails if there is no camera, or if the user refuses. The caller must stop the tracks of the stream. */
  async open(): Promise<MediaStream> {
    const stream = await openCamera({ facingMode: 'environment' });
    // The cameras have names only after the user has allowed their use.
    const devices = await navigator.mediaDevices.enumerateDevices();
    const back = findBackCamera(devices.filter(({ kind }) => kind === 'videoinput'));
    const [track] = stream.getVideoTracks();
    if (!back || back.deviceId === track.getSettings().deviceId) return stream;
    // Some phones can't open two cameras at the same time.
    track.stop();
    return openCamera({ deviceId: back.deviceId });
  }
}

/**
 * Finds the back camera by its name. Returns undefined if the names are not in English. Then the camera that
 * `facingMode` has selected stays.
 */
export const findBackCamera = <Camera extends { label: string }>(
  cameras: Camera[],
): Camera | undefined => cameras.find(({ label }) => label.toLowerCase().includes('back'));

const openCamera = (which: MediaTrackConstraints) =>
  navigator.mediaDevices.getUserMedia({
    video: { width: { ideal: 1280 }, height: { ideal: 720 }, ...which },
  });
