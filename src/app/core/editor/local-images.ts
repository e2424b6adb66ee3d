import { Node } from '@tiptap/pm/model';

// Only this phone can open some images in a text: iPhones give a pasted photo an address with "blob:", and
// texts from other apps can contain the address of a file on the phone.

const isLocal = (address: string) => /^(?!https?:|data:)[a-z][\w+.-]*:/i.test(address);

/** The addresses of the images that only this phone can open. */
export function localImages(text: Node): string[] {
  const addresses: string[] = [];
  text.descendants(({ attrs }) => {
    const address = attrs['src'] as string | undefined;
    if (address && isLocal(address)) addresses.push(address);
  });
  return addresses;
}

/** Gives pasted images a short address if their own address contains the whole image ("data:…"). */
export function shortenAddresses(markup: string): string {
  const { body } = new DOMParser().parseFromString(markup, 'text/html');
  for (const image of body.querySelectorAll<HTMLImageElement>('img[src^="data:"]')) {
    const [, type, data] = /^data:(.*?);base64,(.*)/.exec(image.src) ?? [];
    if (!data) continue;
    const bytes = Uint8Array.from(atob(decodeURIComponent(data)), (letter) => letter.charCodeAt(0));
    image.src = URL.createObjectURL(new Blob([bytes], { type }));
  }
  return body.innerHTML;
}

/** Fails if the phone can't open the address. */
export async function readImage(address: string): Promise<File> {
  const image = await (await fetch(address)).blob();
  const isPhoto = image.type === 'image/png' && image.size > 2_000_000;
  const content = isPhoto ? await compress(image) : image;
  return new File([content], content.type.replace('/', '.'), { type: content.type });
}

/** Android turns a copied photo into a PNG, which is ten times larger. The school would refuse it. */
async function compress(image: Blob): Promise<Blob> {
  const bitmap = await createImageBitmap(image);
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width: bitmap.width, height: bitmap.height });
  const context = canvas.getContext('2d')!;
  // Without this, transparent parts would be black.
  context.fillStyle = 'white';
  context.fillRect(0, 0, bitmap.width, bitmap.height);
  context.drawImage(bitmap, 0, 0);
  return new Promise((resolve) =>
    canvas.toBlob((photo) => resolve(photo ?? image), 'image/jpeg', 0.9),
  );
}
