import { Service } from '@angular/core';

/** The camera's picture inside a page. Its web view needs the phone's permission for it. */
@Service()
export class LiveCamera {
  /** Fails where there is no camera, or the user refuses. Who has opened it stops its tracks. */
  async open(): Promise<MediaStream> {
    const stream = await openCamera({ facingMode: 'environment' });
    // Only now do the cameras have names.
    const devices = await navigator.mediaDevices.enumerateDevices();
    const back = findBackCamera(devices.filter(({ kind }) => kind === 'videoinput'));
    const [track] = stream.getVideoTracks();
    if (!back || back.deviceId === track.getSettings().deviceId) return stream;
    // Some phones open one camera at a time.
    track.stop();
    return openCamera({ deviceId: back.deviceId });
  }
}

/** Finds nothing where the phone names its cameras in another language. `facingMode` has chosen one then. */
export const findBackCamera = <Camera extends { label: string }>(
  cameras: Camera[],
): Camera | undefined => cameras.find(({ label }) => label.toLowerCase().includes('back'));

const openCamera = (which: MediaTrackConstraints) =>
  navigator.mediaDevices.getUserMedia({
    video: { width: { ideal: 1280 }, height: { ideal: 720 }, ...which },
  });
