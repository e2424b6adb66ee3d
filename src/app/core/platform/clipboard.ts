import { Service } from '@angular/core';

@Service()
export class Clipboard {
  /** Resolves once the text can be pasted. */
  async write(text: string): Promise<void> {
    const plugin = await import('@capacitor/clipboard');
    await plugin.Clipboard.write({ string: text });
  }
}
