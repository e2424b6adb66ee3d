/**
 * When the user last tapped or pressed a key, and when they last typed a character. These are the
 * events' own times, because a busy phone delivers events late.
 */
export const lastInput = { actedAt: -Infinity, typedAt: -Infinity };

for (const type of ['click', 'keydown'])
  document.addEventListener(type, ({ timeStamp }) => (lastInput.actedAt = timeStamp), true);

document.addEventListener(
  'beforeinput',
  ({ data, timeStamp }) => {
    if (data) lastInput.typedAt = timeStamp;
  },
  true,
);
