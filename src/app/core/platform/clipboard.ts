import { Service } from '@angular/core';

/** Copies a text, so that the user can paste it in any app: `await this.clipboard.write(text)`. */
@Service()
export class Clipboard {
  async write(text: string): Promise<void> {
    const plugin = await import('@capacitor/clipboard');
    await plugin.Clipboard.write({ string: text });
  }
}
