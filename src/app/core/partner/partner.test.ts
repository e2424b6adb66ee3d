import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Downloader } from '../files/downloader';
import { Texts } from '../texts/texts.service';
import { UserService } from '../user/user.service';
import { HideIfLumoraEnabled, ShowIfLumoraPluginEnabled } from './lumora-visibility';
import { NotificationBannerComponent } from './notification-banner';
import { PartnerStatus } from './partner-status';

it('shows partner features by the latest status of the user', () => {
  @Component({
    imports: [HideIfLumoraEnabled, ShowIfLumoraPluginEnabled],
    template: `<i show-if-lumora-plugin-enabled>partner</i><i hide-if-lumora-enabled>school</i>`,
  })
  class Page {}
  // A plain Subject holds no value, so the page starts in the state before any reply.
  const flag = new Subject<boolean>();
  const status = { isLumoraPluginEnabled: flag };
  TestBed.configureTestingModule({ providers: [{ provide: PartnerStatus, useValue: status }] });
  const fixture = TestBed.createComponent(Page);
  const shown = () => {
    // Without this, the elements would still reflect the status before the last flag.next.
    fixture.detectChanges();
    const parts = [...(fixture.nativeElement as HTMLElement).querySelectorAll('i')];
    return parts.filter((part) => !part.hidden).map((part) => part.textContent);
  };

  expect(shown(), 'before the reply').toEqual(['school']);
  flag.next(true);
  expect(shown()).toEqual(['partner']);
  flag.next(false);
  expect(shown()).toEqual(['school']);
});

// Both entries of urls must be equal, because the banner is opened twice.
it.each([
  { knowMore: undefined, urls: Array(2).fill('/local/partner/integration_doc.pdf?user_id=7') },
  { knowMore: 'https://a.example/b.pdf', urls: Array(2).fill('https://a.example/b.pdf') },
])('the banner with knowMore $knowMore always opens the same PDF', async ({ knowMore, urls }) => {
  const downloads: string[] = [];
  // The id grows with every call: 7, then 8. The second URL still has to end in 7, so a banner
  // that built its address from a fresh id on each click would fail here.
  let userId = 7;
  TestBed.configureTestingModule({
    providers: [
      { provide: Texts, useValue: { get: (key: string) => key } },
      { provide: UserService, useValue: { getMasterUserId: () => userId++ } },
      {
        provide: Downloader,
        useValue: { downloadWithNotice: ({ url }: { url: string }) => downloads.push(url) },
      },
    ],
  });
  const fixture = TestBed.createComponent(NotificationBannerComponent);
  fixture.componentRef.setInput('knowMore', knowMore);
  await fixture.componentInstance.openPdf();
  await fixture.componentInstance.openPdf();
  expect(downloads).toEqual(urls);
});
