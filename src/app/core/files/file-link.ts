/*
 * Shows a button that hands its request unchanged to the shared Downloader. That reports the
 * progress and any failure to the user, so the component keeps no state of the download. Only the
 * shown name is cleaned here.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { documentOutline, downloadOutline } from 'ionicons/icons';
import { DownloadRequest, plainName } from './download';
import { Downloader } from './downloader';

// Ionic looks icons up by name: `documentOutline` is registered as "document-outline". A parent
// that sets another `icon` needs that one registered, too.
addIcons({ documentOutline, downloadOutline });

/** A file that the user can download with a tap: `<file-link [file]="{ fileName, mimeType, url }" />`. */
@Component({
  selector: 'file-link',
  imports: [IonIcon],
  template: `
    <button type="button" (click)="download()">
      <ion-icon [name]="icon()" aria-hidden="true" />
      <span dir="auto">{{ name() }}</span>
      <ion-icon name="download-outline" aria-hidden="true" />
    </button>
  `,
  styles: `
    /* In WebKit, some Arabic names are wider than a message, although their text can break anywhere. */
    :host {
      min-width: 0;
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: var(--touch);
      padding: var(--space-xs) 0;
      font-weight: 600;
      line-height: 1.4;
      text-align: start;
      color: var(--ion-color-primary);
    }
    span {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
      /* The name has its own writing direction, but always starts beside the icon. */
      text-align: -webkit-match-parent;
      text-align: match-parent;
    }
    /* With a large text size, the icons stay small, so that the name has room. */
    ion-icon {
      flex: none;
      font-size: 22px;
    }
  `,
})
export class FileLink {
  private readonly downloader = inject(Downloader);

  readonly file = input.required<DownloadRequest>();
  readonly icon = input('document-outline');
  /**
   * A name of only spaces or direction marks is empty after the trim, so it becomes "file", as
   * null does.
   */
  protected readonly name = computed(() => plainName(this.file().fileName).trim() || 'file');

  protected download(): void {
    // The promise can be dropped, because a failed download ends in a toast, not in a rejection.
    void this.downloader.downloadWithNotice(this.file());
  }
}
