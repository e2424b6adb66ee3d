/**
 * When the user last tapped or pressed a key, and when they last typed a character. These are the
 * events' own times, because a busy phone delivers events late.
 */
export const lastInput = { actedAt: -Infinity, typedAt: -Infinity };

for (const type of ['click', 'keydown'])
  document.addEventListener(type, ({ timeStamp }) => (lastInput.actedAt = timeStamp), true);

document.addEventListener(
  'beforeinput',
  ({ data, target, timeStamp }) => {
    // Chromium fires this event in a read-only field, too, but nothing is typed there.
    const isReadOnly = (target as Partial<HTMLTextAreaElement>).readOnly;
    if (data && !isReadOnly) lastInput.typedAt = timeStamp;
  },
  true,
);
