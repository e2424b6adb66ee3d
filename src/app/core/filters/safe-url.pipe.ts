import { inject, Pipe, PipeTransform } from '@angular/core';
import { DomSanitizer, SafeResourceUrl } from '@angular/platform-browser';

/** Allows only web addresses in a frame: `<iframe [src]="url | safeUrl">`. Others become an empty page. */
@Pipe({ name: 'safeUrl' })
export class SafeUrlPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(address: string | null | undefined): SafeResourceUrl {
    const isWebAddress = /^https?:\/\//i.test(address ?? '');
    return this.sanitizer.bypassSecurityTrustResourceUrl(isWebAddress ? address! : 'about:blank');
  }
}
