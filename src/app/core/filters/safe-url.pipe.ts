import { inject, Pipe, PipeTransform } from '@angular/core';
import { DomSanitizer, SafeResourceUrl } from '@angular/platform-browser';

/** The source of a frame: web addresses only, anything else loads nothing. */
@Pipe({ name: 'safeUrl' })
export class SafeUrlPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(address: string | null | undefined): SafeResourceUrl {
    const isWebAddress = /^https?:\/\//i.test(address ?? '');
    return this.sanitizer.bypassSecurityTrustResourceUrl(isWebAddress ? address! : 'about:blank');
  }
}
