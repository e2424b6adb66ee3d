import { Component, inject, input, signal, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { catchError, map, NEVER } from 'rxjs';
import { assertSuccess, statusOf } from '../../core/http/reply';
import { Failures } from '../../core/loading/failures.service';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { Model } from '../../core/models/model';
import { AppSettings } from '../../core/settings/app-settings';
import { PersistentStore } from '../../core/store/persistent-store';
import { PageBanner } from '../../core/ui/page-banner';
import { PageHeader } from '../../core/ui/page-header';
import { SchoolLogo } from '../../core/ui/school-logo';
import { ServerMarkup } from '../../core/ui/server-markup';
import { ProfileService } from '../../core/user/profile.service';

class ConnectAppPage extends Model {
  declare title?: string;
  declare photoUrl?: string;
  /** HTML. */
  declare content?: string;
}

/** A page that the school wrote. It is also open to users who are not signed in. */
@Component({
  selector: 'page-static-page',
  imports: [IonContent, LoadEnd, PageBanner, PageHeader, SchoolLogo, ServerMarkup],
  template: `
    <page-header [heading]="page()?.title ?? ''" backTo="/tutorial" />
    <ion-content>
      @if (page(); as page) {
        @if (page.photoUrl && !photoFailed()) {
          <img class="photo" [src]="page.photoUrl" alt="" (error)="photoFailed.set(true)" />
        } @else {
          <page-banner><img [schoolLogo]="schoolLogo" alt="" /></page-banner>
        }
        <article dir="auto">
          <h1>{{ page.title }}</h1>
          <server-markup [markup]="page.content" findLinks="onlyFull" frames />
        </article>
      } @else {
        <load-end [of]="connectAppPage" />
      }
    </ion-content>
  `,
  styles: `
    .photo {
      width: 100%;
      /* Reserves the space while the photo loads, so that the text below doesn't move. */
      aspect-ratio: auto 4 / 3;
      max-height: 40vh;
      object-fit: cover;
    }
    article {
      padding: var(--space-m);
    }
  `,
})
export class StaticPagePage {
  private readonly profile = inject(ProfileService);
  private readonly header = viewChild.required(PageHeader);
  private readonly failures = inject(Failures);

  readonly id = input.required<string>();
  readonly photoFailed = signal(false);
  readonly schoolLogo = inject(PersistentStore).get('logo_profile_url') ?? AppSettings.SCHOOL_LOGO;

  readonly connectAppPage = load({
    params: this.id,
    stream: (id) =>
      this.profile.loadStaticPage(id).pipe(
        map(assertSuccess),
        map((reply) => new ConnectAppPage(reply.connect_app_page)),
        catchError((error) => {
          if (statusOf(error) !== 403) throw error;
          void this.header().close();
          this.failures.mention(error, { forbidden: 'stay', toast: 'toast.not_open_to_you' });
          return NEVER;
        }),
      ),
  });
  readonly page = this.connectAppPage.value;
}

const StaticPagePageModule: Routes = [{ path: '', component: StaticPagePage }];

export default StaticPagePageModule;
