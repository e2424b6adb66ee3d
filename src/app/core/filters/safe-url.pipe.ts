import { inject, Pipe, PipeTransform } from '@angular/core';
import { DomSanitizer, SafeResourceUrl } from '@angular/platform-browser';

/** The address for a frame: `<iframe [src]="url | safeUrl">`. Everything but a web address becomes an empty page. */
@Pipe({ name: 'safeUrl' })
export class SafeUrlPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(address: string | null | undefined): SafeResourceUrl {
    const isWebAddress = /^https?:\/\//i.test(address ?? '');
    return this.sanitizer.bypassSecurityTrustResourceUrl(isWebAddress ? address! : 'about:blank');
  }
}
