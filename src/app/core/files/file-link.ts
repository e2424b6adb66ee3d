import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { documentOutline, downloadOutline } from 'ionicons/icons';
import { DownloadRequest, plainName } from './download';
import { Downloader } from './downloader';

addIcons({ documentOutline, downloadOutline });

/** A file that came with a record; a tap downloads it: `<file-link [file]="{ fileName, mimeType, url }" />`. */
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
      /* The name has its own direction, but begins beside the icon. */
      text-align: -webkit-match-parent;
      text-align: match-parent;
    }
    /* They leave large letters the room. */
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
  protected readonly name = computed(() => plainName(this.file().fileName));

  protected download(): void {
    void this.downloader.downloadWithNotice(this.file());
  }
}
