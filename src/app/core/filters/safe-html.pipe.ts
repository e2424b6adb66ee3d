import { inject, Pipe, PipeTransform } from '@angular/core';
import { DomSanitizer, SafeHtml } from '@angular/platform-browser';
import { cleanMarkup, Frames } from './clean-markup';

/**
 * Cleans a server's HTML for an element: `<p class="formatted-text" [innerHTML]="text | safeHTML"></p>`. The
 * class keeps the content inside the element. If the HTML may contain links, use `<server-markup>` instead.
 */
@Pipe({ name: 'safeHTML' })
export class SafeHtmlPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(markup: string | null | undefined, frames: Frames = false): SafeHtml {
    return this.sanitizer.bypassSecurityTrustHtml(cleanMarkup(markup, frames));
  }
}
