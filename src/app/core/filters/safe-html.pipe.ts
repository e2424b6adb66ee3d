import { inject, Pipe, PipeTransform } from '@angular/core';
import { DomSanitizer, SafeHtml } from '@angular/platform-browser';
import { cleanMarkup, Frames } from './clean-markup';

/**
 * Cleans server markup for the `[innerHTML]` of an element with the class "formatted-text", which keeps
 * it in its place. Where it may hold links, use `<server-markup>` instead.
 */
@Pipe({ name: 'safeHTML' })
export class SafeHtmlPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(markup: string | null | undefined, frames: Frames = false): SafeHtml {
    return this.sanitizer.bypassSecurityTrustHtml(cleanMarkup(markup, frames));
  }
}
