import { Location } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  CUSTOM_ELEMENTS_SCHEMA,
  ElementRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import type { Swiper } from 'swiper';
import { register, SwiperContainer } from 'swiper/element/bundle';
import { StatusBar } from '../../core/platform/status-bar';
import { PageHeader } from '../../core/ui/page-header';
import { Photo } from '../gallery/gallery.service';

register();

/** The photos of an album, one at a time. */
@Component({
  selector: 'page-lightbox-image',
  imports: [IonContent, PageHeader],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  templateUrl: './lightbox-image.page.html',
  styleUrl: './lightbox-image.page.css',
})
export class LightBoxImagePage {
  private readonly slides = viewChild.required<ElementRef<SwiperContainer>>('slides');
  private readonly state = inject(Location).getState() as {
    images?: Photo[];
    photo_index?: number;
  };

  readonly images = this.state.images ?? [];
  readonly current = signal(this.state.photo_index ?? 0);
  readonly selectedCaption = computed(() => this.images[this.current()]?.description);

  constructor() {
    void inject(StatusBar).setColour('#000');
    afterNextRender(() => {
      const slides = this.slides().nativeElement;
      Object.assign(slides, {
        initialSlide: this.current(),
        // An album may have more photos than dots have room.
        pagination: { dynamicBullets: true },
        on: { slideChange: ({ activeIndex }: Swiper) => this.current.set(activeIndex) },
      });
      slides.initialize();
    });
  }

  /** Full pictures are big: only the one in view and its neighbours are loaded. */
  isNear(index: number): boolean {
    return Math.abs(index - this.current()) < 2;
  }
}

export const LightBoxImagePageModule: Routes = [{ path: '', component: LightBoxImagePage }];
