/*
 * Runs a loop between the camera and a worker. `start` opens both, `readFrame` sends one picture,
 * and the worker's reply either ends the scan or asks for the next picture, so pictures don't pile
 * up while one is being read. The close button, an accepted code and the removal of the page all
 * lead to `stop`, which clears `isOpen`. Camera and worker can answer after that, so the steps
 * that follow them check the flag. Errors go to `fail`, which offers a retry through `start`.
 */
import { Component, DestroyRef, ElementRef, inject, signal, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { close } from 'ionicons/icons';
import { LiveCamera } from '../../core/platform/live-camera';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { BarcodeDataService } from './barcode-data.service';

/** Scans one code with the camera, passes it to the open forms, and goes back. */
@Component({
  selector: 'app-scan',
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonSpinner,
    IonTitle,
    IonToolbar,
    TranslatorPipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>{{ 'scan.title' | translator }}</ion-title>
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'common.close' | translator" (click)="goBack()">
            <ion-icon slot="icon-only" [icon]="closeIcon" />
          </ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content [scrollY]="false">
      <video #video muted playsinline></video>
      <div class="overlay">
        @if (failed()) {
          <p role="alert">{{ 'scan.no_camera' | translator }}</p>
          <ion-button (click)="start()">{{ 'common.retry' | translator }}</ion-button>
        } @else if (isLoading()) {
          <ion-spinner />
        }
        <div #frame class="frame" [class.shown]="!isLoading() && !failed()"><i></i></div>
        @if (!isLoading() && !failed()) {
          <p>{{ 'scan.hint' | translator }}</p>
        }
      </div>
    </ion-content>
  `,
  styleUrl: './scan.page.css',
})
export class ScanPage {
  private readonly camera = inject(LiveCamera);
  private readonly barcodes = inject(BarcodeDataService);
  private readonly navigation = inject(NavController);
  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  private readonly frame = viewChild.required<ElementRef<HTMLElement>>('frame');

  /**
   * One canvas serves all pictures. `willReadFrequently` tells the browser to make reading pixels
   * back cheap, which happens here for each picture.
   */
  private readonly context = document
    .createElement('canvas')
    .getContext('2d', { willReadFrequently: true })!;
  private reader?: Worker;
  private scannedResult = '';
  /**
   * Changes to false once and is never set back, so a page that was left can't start reading
   * again.
   */
  private isOpen = true;
  readonly isLoading = signal(true);
  readonly failed = signal(false);
  protected readonly closeIcon = close;

  /**
   * An arrow function, because it is also handed to the worker as `onerror` and still needs
   * `this`. An error that arrives after leaving shows nothing.
   */
  private readonly fail = () => this.failed.set(this.isOpen);

  constructor() {
    setTimeout(() => this.isLoading.set(false), 2000);
    inject(DestroyRef).onDestroy(() => this.stop());
  }

  /**
   * `start` uses the video element, and a required `viewChild` throws if it is read before the
   * view exists.
   */
  ngAfterViewInit(): void {
    void this.start();
  }

  async start(): Promise<void> {
    this.failed.set(false);
    // A failed attempt may have left the camera on. A worker that failed to load needs to be replaced.
    this.release();
    this.reader = this.openReader();
    try {
      const stream = await this.camera.open();
      const video = this.video().nativeElement;
      // The stream must be attached before the check below, because `release` finds the tracks to
      // stop through `srcObject`. The other way round, the camera would stay on after the user has
      // left.
      video.srcObject = stream;
      // The user may have left while the phone asked for permission.
      if (!this.isOpen) return this.stop();
      await video.play();
      this.readFrame();
    } catch {
      this.fail();
    }
  }

  private openReader(): Worker {
    const reader = new Worker(new URL('./barcode-reader.worker', import.meta.url), {
      type: 'module',
    });
    // No code in the picture means undefined, and that reply is what triggers the next picture.
    reader.onmessage = ({ data }: MessageEvent<string | undefined>) =>
      data ? this.acceptCode(data) : this.readFrame();
    reader.onerror = this.fail;
    return reader;
  }

  private readFrame(): void {
    if (!this.isOpen) return;
    try {
      const picture = this.takePicture();
      // The pixels are moved to the worker, not copied. `picture` can't be read here afterwards,
      // so each round takes a new one.
      this.reader?.postMessage(picture, [picture.data.buffer]);
    } catch {
      this.fail();
    }
  }

  /**
   * Returns the part of the picture inside the frame. The whole picture would take seconds to read. The pixels
   * are copied here, because a worker can't do that before iOS 16.4.
   */
  private takePicture(): ImageData {
    const video = this.video().nativeElement;
    const { videoWidth, videoHeight, clientWidth, clientHeight } = video;
    // The picture fills the page, and its edges are cut off.
    const scale = Math.max(clientWidth / videoWidth, clientHeight / videoHeight);
    // Converts the frame from page pixels to video pixels. Example: a video of 1000 × 1600 shown
    // on 400 × 800 has the scale max(0.4, 0.5) = 0.5, so a frame 250 wide covers 500 video pixels.
    // The cut then starts at x = 250 and y = 550. This relies on the frame being square and in the
    // middle of the video.
    const size = Math.round(this.frame().nativeElement.clientWidth / scale);
    const [x, y] = [(videoWidth - size) / 2, (videoHeight - size) / 2];
    this.context.canvas.width = this.context.canvas.height = size;
    this.context.drawImage(video, x, y, size, size, 0, 0, size, size);
    return this.context.getImageData(0, 0, size, size);
  }

  private acceptCode(code: string): void {
    // Only the first code counts. A second one would be sent to the forms and would go back one
    // page too many.
    if (this.scannedResult || !this.isOpen) return;
    this.scannedResult = code;
    // `barcode$` doesn't replay old codes, so a form gets this one only if it has already
    // subscribed.
    this.barcodes.sendBarcode(code);
    void this.goBack();
  }

  async goBack(): Promise<void> {
    this.stop();
    // If there is no page to go back to, the user lands on the gate page instead.
    if (!(await this.navigation.pop())) await this.navigation.navigateBack('/gate-management');
  }

  private stop(): void {
    this.isOpen = false;
    this.release();
  }

  /**
   * Can run repeatedly and before anything is open: the reader and the stream may both be missing,
   * and stopping a stopped track does nothing.
   */
  private release(): void {
    this.reader?.terminate();
    const stream = this.video().nativeElement.srcObject as MediaStream | null;
    stream?.getTracks().forEach((track) => track.stop());
  }
}

const ScanPageModule: Routes = [{ path: '', component: ScanPage }];

export default ScanPageModule;
