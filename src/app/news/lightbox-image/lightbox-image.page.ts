import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { StatusBar } from '../../core/platform/status-bar';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { Photo } from '../gallery/gallery.service';

/** The width of a phone has no room for more dots. */
const MAX_DOTS = 15;

/** The photos of an album, one at a time. */
@Component({
  selector: 'page-lightbox-image',
  imports: [IonContent, PageHeader],
  templateUrl: './lightbox-image.page.html',
  styleUrl: './lightbox-image.page.css',
})
export class LightBoxImagePage {
  private readonly slides = viewChild.required<ElementRef<HTMLElement>>('slides');
  private readonly state = pageState<{ images: Photo[]; photo_index: number }>('images');

  readonly images = this.state.images;
  readonly current = signal(this.state.photo_index);
  readonly selectedCaption = computed(() => this.images[this.current()].description);
  readonly dots = computed(() => {
    const first = Math.min(this.current() - (MAX_DOTS - 1) / 2, this.images.length - MAX_DOTS);
    return this.images.map((_, index) => index).splice(Math.max(0, first), MAX_DOTS);
  });

  constructor() {
    void inject(StatusBar).setColour('#000');
    afterNextRender(() => {
      this.slides().nativeElement.children[this.current()].scrollIntoView();
    });
  }

  /** Also runs while the user is still swiping. */
  slidechange({ scrollLeft, clientWidth }: HTMLElement): void {
    this.current.set(Math.round(Math.abs(scrollLeft) / clientWidth));
  }

  /** Full pictures are large, so only the visible one and its neighbours load. */
  isNear(index: number): boolean {
    return Math.abs(index - this.current()) < 2;
  }

  /** If the full picture fails to load, shows the thumbnail. If that fails too, shows a default picture. */
  replace(picture: HTMLImageElement, { photoUrl, photoUrlThumb }: Photo): void {
    const sources = [photoUrl, photoUrlThumb, 'assets/img/background-dark.png'].filter(Boolean);
    const next = sources[sources.lastIndexOf(picture.getAttribute('src')!) + 1];
    if (next) picture.src = next;
  }
}

const LightBoxImagePageModule: Routes = [{ path: '', component: LightBoxImagePage }];

export default LightBoxImagePageModule;
