/*
 * Plays the messages pages through in a browser, as a guardian, a teacher or an admin of a local
 * school whose server can be told to misbehave. Each test signs in first, and the tests that need
 * a phone do so through openMessages, which returns a way to send a push. A fault or a held reply
 * is registered before the click that causes the request; a held one then goes through arrived,
 * checks of the page, and release. Where the page alone proves too little, tests compare it with
 * the server's own records or with the requests that were made.
 */
import type { Locator, Page } from 'playwright-core';
import { mailOf } from '../local-school/records/mail.ts';
import {
  accountOf,
  address,
  expect,
  openSignedIn,
  test as base,
  type LocalSchool,
} from './fixtures.ts';
import { installOnPhone } from './phone.ts';
import { back, toast } from './screen.ts';

/**
 * What the phone's picker returns for one chosen file. The name matters most: the tests look for
 * it on the chip, in the chat, in the download and in the sent request.
 */
const file = (name: string) => ({
  name,
  mimeType: 'application/pdf',
  size: 500,
  webPath: `/local/assets/files/${name}`,
});

/** Opens the messages of an account. If the test attaches a file, the phone offers "slip.pdf". */
async function openMessages(page: Page, school: LocalSchool, name: string) {
  // The phone comes before the sign-in, so that its answers are in place by the time the app
  // opens.
  const phone = await installOnPhone(page, 'android', {
    'FilePicker.pickFiles': { files: [file('slip.pdf')] },
  });
  await openSignedIn(page, school, name, '/tabs/messages');
  // Callers click, count and filter rows right after this, so it returns only once the end of the
  // list is there.
  await page.locator('page-messages list-end').waitFor();
  return {
    /** Sends the push about a new message. */
    push: () =>
      phone.receivePush({ target: 'message', user_ids: [accountOf(school, name).user_id] }),
  };
}

/**
 * A second tab in the same browser context, for the tests in which two accounts write to each
 * other. Those tests bring a tab to the front before they use it.
 */
const test = base.extend('otherPage', async ({ page }) => page.context().newPage());

const rows = (page: Page) => page.locator('page-messages person-row');
/**
 * One article per message, so counting a text in here tells how often that message shows. Like the
 * other locators it is evaluated anew at each use, and so follows a reload of the conversation.
 */
const chat = (page: Page) => page.locator('page-chat-box article');
const box = (page: Page) => page.getByPlaceholder('Type a message');

/** Deletes a row with its option, as after a swipe. */
async function deleteRow(row: Locator) {
  // A deletion just before this one can leave a row that is still sliding. The wait ends at once
  // if there is none.
  await row.page().locator('.item-sliding-active-slide').waitFor({ state: 'detached' });
  const option = row.getByRole('button', { name: 'Delete' });
  // A new row ignores this until it has found its options.
  const slide = () =>
    row.evaluate((item) =>
      (item as HTMLElement & { open(side: string): Promise<void> }).open('end'),
    );
  // Each attempt calls open again and then looks for the option, because a call that came too
  // early has no effect and isn't repeated by the row.
  await expect.poll(() => slide().then(() => option.isVisible())).toBe(true);
  await option.click();
}

test('a guardian writes to a teacher, and the teacher replies', async ({
  page,
  otherPage,
  school,
}) => {
  const phone = await openMessages(page, school, 'guardian');
  await page.getByRole('button', { name: 'New Message' }).click();
  await page.locator('page-new-message').getByText('Tomas Berg').click();
  await page.getByLabel('Subject').fill('Homework & more');
  // Without "exact", a label matches by any part of its text and in any case, so other labels that
  // contain "message" could match too.
  await page.getByLabel('Message', { exact: true }).fill('Here it is.');
  // The picker offers the same file both times. Two attachments with one name must both survive,
  // which is why the chat has to show two buttons "slip.pdf" later. Waiting for the chip keeps the
  // second pick from overlapping the first.
  for (const count of [1, 2]) {
    await page.getByRole('button', { name: 'Add Attachments' }).click();
    await expect.poll(() => page.locator('attachment-chip').count()).toBe(count);
  }
  await page.getByRole('button', { name: 'Send Message' }).click();
  await chat(page).getByText('Here it is.').waitFor();
  await expect.poll(() => chat(page).getByRole('button', { name: 'slip.pdf' }).count()).toBe(2);

  await otherPage.bringToFront();
  await openSignedIn(otherPage, school, 'teacher', '/tabs/messages');
  const newest = rows(otherPage).first();
  // The parts must come in this order within the row. The ampersand is there on purpose: if it
  // were escaped twice, the text would contain "&amp;" and not match.
  await expect
    .poll(() => newest.textContent())
    .toMatch(/Ruth Okafor.*Homework & more.*guardian.*1/);
  await newest.click();
  // The wait starts before the click and is awaited after it; otherwise a quick download could be
  // over before anybody listens.
  const download = otherPage.waitForEvent('download');
  await chat(otherPage).getByRole('button', { name: 'slip.pdf' }).first().click();
  expect((await download).suggestedFilename()).toBe('slip.pdf');
  await box(otherPage).fill('Thank you <3');
  await otherPage.getByRole('button', { name: 'Send' }).click();
  await chat(otherPage).getByText('Thank you <3').waitFor();
  // Once this text is gone, the server has answered. A push before that could make the guardian's
  // page load a conversation without the reply.
  await otherPage.getByText('Sending message').waitFor({ state: 'detached' });

  await page.bringToFront();
  await phone.push();
  await chat(page).getByText('Thank you <3').waitFor();

  // The guardian is in another app. The phone shows the next push, but the app doesn't get it.
  await otherPage.bringToFront();
  await box(otherPage).fill('Until Friday');
  await otherPage.getByRole('button', { name: 'Send' }).click();
  await otherPage.getByText('Sending message').waitFor({ state: 'detached' });
  await page.bringToFront();
  // No push is sent this time, so the message can appear only because the app loads again when it
  // becomes visible. The event is dispatched by hand, so the test doesn't depend on the browser
  // raising it when tabs change.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await chat(page).getByText('Until Friday').waitFor();
  await back(page, 'page-chat-box');
  await expect.poll(() => address(page)).toBe('/tabs/messages');
});

test('returns a failed message to the text field, and shows a sent message only once', async ({
  page,
  school,
}) => {
  await openMessages(page, school, 'teacher');
  await rows(page).first().click();
  const send = page.getByRole('button', { name: 'Send' });
  // Three ways to fail: status 0, an error status, and a successful status whose body reports a
  // failure. The last one brings its own text, which the toast must show; the other two lead to
  // the general text.
  for (const fault of [
    { status: 0 },
    { status: 500 },
    { status: 200, body: { success: false, error: 'Not now.' } },
  ]) {
    await box(page).fill('See you on Friday');
    // A fault without "times" is used up by one request, so each round adds its own and the
    // sending after the loop succeeds.
    school.faults.add({ path: 'messages/reply', ...fault });
    await send.click();
    await toast(page, fault.body?.error ?? 'Something went wrong');
    // The text has to be back in the field and gone from the chat. If it stayed in both, the user
    // would see it twice after the next attempt.
    await expect.poll(() => box(page).inputValue()).toBe('See you on Friday');
    await expect.poll(() => chat(page).getByText('See you on Friday').count()).toBe(0);
  }

  // The field still holds the text of the third failed round, so this sends it without filling the
  // field again.
  const reply = school.faults.hold('messages/reply');
  await send.click();
  await chat(page).getByText('Sending message').waitFor();
  await expect.poll(() => box(page).inputValue()).toBe('');
  // Before it sends the message again, the app searches for it in the conversation.
  await reply.arrived;
  // The reload of the conversation fails, but the message still shows.
  school.faults.add({ path: 'api/messages/1?', status: 500 });
  // The fault above is added only after the reply request has arrived. Added earlier, it could be
  // used up by the search that comes before the sending, and the reload would then succeed.
  reply.release();
  await page.getByText('could not be updated').waitFor();
  // At this point the chat can't have the message from a reload, so it shows the app's own copy.
  // After "Try again" the loaded one must take its place, not join it, hence the same count of 1
  // below.
  await expect.poll(() => chat(page).getByText('See you on Friday').count()).toBe(1);
  await page.getByText('Try again', { exact: true }).click();
  await page.getByText('could not be updated').waitFor({ state: 'detached' });
  await expect.poll(() => chat(page).getByText('See you on Friday').count()).toBe(1);
});

test.for([
  { who: 'teacher', deletes: 'Ruth Okafor' },
  { who: 'guardian', deletes: 'Parents’ evening' },
])(
  'removes "$deletes" from the list after its deletion, even if the list fails to reload',
  async ({ who, deletes }, { page, school }) => {
    await openMessages(page, school, who);
    const row = rows(page).filter({ hasText: deletes });
    await row.first().waitFor();
    // Several rows may contain the same text, so the test expects one fewer at the end, not none:
    // of two rows, one must remain.
    const count = await row.count();
    await row.first().click();
    // With every later load of the first page failing, the row can't disappear through fresh data.
    // The app has to take it out itself.
    school.faults.add({ path: 'api/messages?page=1', status: 500, times: Infinity });
    await page.getByRole('button', { name: 'Options' }).click();
    await page.getByText('Delete conversation').click();
    // Proves that the reload was tried and has failed before the rows are counted.
    await page.locator('page-messages').getByText('could not be').first().waitFor();
    await expect.poll(() => row.count()).toBe(count - 1);
  },
);

test('removes a deleted conversation from the list, even if the reply got lost', async ({
  page,
  school,
}) => {
  await openMessages(page, school, 'teacher');
  // deleteRow calls open() on the row, which is a method of ion-item-sliding. The person-row that
  // the other tests use lies inside it and doesn't have it.
  const row = page.locator('page-messages ion-item-sliding', { hasText: 'Ruth Okafor' });
  await row.first().waitFor();
  const count = await row.count();
  // The server carries out the deletion, but the app is told that it failed. The user sees the
  // error, and still the row has to go, because the conversation no longer exists.
  school.faults.add({ path: 'apply_actions', status: 0, afterStoring: true });
  await deleteRow(row.first());
  await toast(page, 'Something went wrong');
  await expect.poll(() => row.count()).toBe(count - 1);
});

test('lets the user write the next message while the last one is in flight, even if that one fails', async ({
  page,
  school,
}) => {
  await openMessages(page, school, 'teacher');
  await rows(page).first().click();
  const send = page.getByRole('button', { name: 'Send' });
  /** Sends a message, and types the next one before the reply arrives. */
  const sendAndType = async (text: string, next: string, fault?: { status: number }) => {
    await box(page).fill(text);
    // Held first, then answered with the fault if there is one. So the next text is typed before
    // the app knows how the message fared.
    const reply = school.faults.hold('messages/reply', fault);
    await send.click();
    await reply.arrived;
    await expect.poll(() => box(page).inputValue()).toBe('');
    // The cursor has stayed in the field, so the phone's keyboard is still open.
    await page.keyboard.type(next);
    // The field has text again, but the button stays disabled while a message is in flight, so two
    // messages can't overtake each other.
    await expect.poll(() => send.isEnabled()).toBe(false);
    reply.release();
    await expect.poll(() => send.isEnabled()).toBe(true);
    // The button's return shows that the reply has been handled. Whatever it was, it must not have
    // touched the new text.
    expect(await box(page).inputValue()).toBe(next);
  };
  await sendAndType('We meet at nine', 'Bring a towel');
  // The first call leaves "Bring a towel" in the field, which this one sends and the server
  // refuses. As "And a sandwich" now occupies the field, the failed text can't return there and
  // stays in the chat as "Not sent".
  await sendAndType('Bring a towel', 'And a sandwich', { status: 500 });
  const failed = chat(page).filter({ hasText: 'Not sent' });
  await failed.getByText('Bring a towel').waitFor();
  await failed.getByRole('button', { name: 'Try again' }).click();
  // The retry has to finish before the next message goes out, since the check below depends on the
  // order of the three.
  await failed.waitFor({ state: 'detached' });
  await send.click();
  await expect
    .poll(async () => (await chat(page).allTextContents()).slice(-3).join())
    .toMatch(/We meet at nine.*Bring a towel.*And a sandwich/);
});

test('sends a message only once if it has arrived but the reply was lost', async ({
  page,
  school,
}) => {
  // Both lists are fetched once, before anything is sent, and read after each step. This works
  // because the server adds to these same arrays.
  const { conversations, broadcasts } = mailOf(school.schools[0]);
  await openMessages(page, school, 'admin');
  // "exact" keeps "Send" from matching "Send Message" as well.
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await button('New Message').click();
  await page.getByPlaceholder('Search').fill('adaeze');
  await page.locator('page-new-message').getByText('Adaeze Nwosu').click();
  /** The server stores the next message, but the app gets an error instead of the reply. */
  const loseReply = (path: string) =>
    school.faults.add({ path, method: 'POST', status: 500, afterStoring: true });
  // Presses "Send Message" twice for one message: the first time it is stored but reported as
  // failed, the second time the app must notice that it is already there. beforeRetry can change
  // the page in between.
  const send = async (path: string, beforeRetry = () => Promise.resolve()) => {
    await page.getByLabel('Subject').fill('Lamp');
    await page.getByLabel('Message', { exact: true }).fill('It is <broken>.');
    loseReply(path);
    await button('Send Message').click();
    await toast(page, 'Something went wrong');
    await beforeRetry();
    await button('Send Message').click();
  };
  await send('api/messages');
  await chat(page).getByText('It is <broken>.').waitFor();
  expect(conversations.filter(({ subject }) => subject === 'Lamp')).toHaveLength(1);

  // A function, so that each call looks at the current messages. The conversation created above is
  // the last one in the list.
  const thanks = () => conversations.at(-1)!.messages.filter(({ body }) => body === 'Thank you');
  await box(page).fill('Thank you');
  loseReply('messages/reply');
  // One click is enough here, and no toast is expected: the app finds the stored message by itself
  // and clears the field.
  await button('Send').click();
  // Until the conversation has been reloaded, the message is in another element.
  await chat(page).locator('server-markup').getByText('Thank you').waitFor();
  await expect.poll(() => chat(page).getByText('Thank you').count()).toBe(1);
  await expect.poll(() => box(page).inputValue()).toBe('');

  // The same text again. Now the reload fails too, so the app finds the message only at the next attempt.
  await box(page).fill('Thank you');
  school.faults.add({ path: `api/messages/${conversations.at(-1)!.id}?`, status: 0 });
  loseReply('messages/reply');
  await button('Send').click();
  await toast(page, 'Something went wrong');
  await expect.poll(() => box(page).inputValue()).toBe('Thank you');
  // This click must not store the text a third time. The message from the failed attempt is found
  // now, so the chat and the server both end up with two: one from the first round and one from
  // this one.
  await button('Send').click();
  await expect.poll(() => chat(page).getByText('Thank you').count()).toBe(2);
  await expect.poll(() => box(page).inputValue()).toBe('');
  expect(thanks()).toHaveLength(2);

  await back(page, 'page-chat-box');
  await page.getByText('BROADCASTS').click();
  await button('New Broadcast').click();
  await button('Employees').click();
  await page.getByRole('checkbox').first().click();
  await button('Continue').click();
  // Before the retry, the admin goes back to the recipients and continues with the same ones. The
  // detour must not make the app take the broadcast for a new one.
  await send('create_broadcast_message', async () => {
    await button('Edit Recipients').click();
    await button('Continue').click();
  });
  await toast(page, 'Sent');
  expect(broadcasts.filter(({ subject }) => subject === 'Lamp')).toHaveLength(1);
});

test('keeps a failed message for its conversation, and shows a late one, if the user has already left', async ({
  page,
  school,
}) => {
  await openMessages(page, school, 'teacher');
  await rows(page).first().click();
  await box(page).fill('See you on Friday');
  const reply = school.faults.hold('messages/reply', { status: 500 });
  await page.getByRole('button', { name: 'Send' }).click();
  await reply.arrived;
  await back(page, 'page-chat-box');
  // The page must really be gone before the failure arrives; otherwise its text field could simply
  // take the text back.
  await page.locator('page-chat-box').waitFor({ state: 'detached' });
  reply.release();
  await toast(page, 'Your message has not been sent');
  // Another conversation comes first, to show that the kept text belongs to the one it was written
  // in.
  await rows(page).nth(1).click();
  await box(page).waitFor();
  await expect.poll(() => box(page).inputValue()).toBe('');
  await back(page, 'page-chat-box');
  await rows(page).first().click();
  await expect.poll(() => box(page).inputValue()).toBe('See you on Friday');

  // While the message is in flight, the user attaches a file for the next one, leaves and returns.
  const secondReply = school.faults.hold('messages/reply');
  await page.getByRole('button', { name: 'Send' }).click();
  await secondReply.arrived;
  await page.getByRole('button', { name: 'Attach' }).click();
  await page.getByText('slip.pdf', { exact: true }).waitFor();
  await back(page, 'page-chat-box');
  // Leaving with a message in flight didn't ask anything above. The attached file is what makes
  // the app ask now.
  await page.getByText('Discard changes ?').waitFor();
  await page.getByRole('button', { name: 'Discard' }).click();
  await page.locator('page-chat-box').waitFor({ state: 'detached' });
  await rows(page).first().click();
  await box(page).waitFor();
  // The reply arrives when the conversation is open again in a new page, which didn't send the
  // message itself but has to show it.
  secondReply.release();
  await chat(page).getByText('See you on Friday').waitFor();
});

test('loads the permissions for a message again after a failure, and keeps the text', async ({
  page,
  school,
}) => {
  await openMessages(page, school, 'teacher');
  await page.getByRole('button', { name: 'New Message' }).click();
  await page.locator('page-new-message').getByPlaceholder('Search').fill('amara');
  school.faults.add({ path: 'can_message_both', status: 403 });
  // Until the results arrive, the row of her mother contains her name too.
  const amara = page.getByRole('button', { name: 'Amara Okafor' });
  // A click on a locator with two matches fails in Playwright, so the test waits until one is
  // left.
  await expect.poll(() => amara.count()).toBe(1);
  await amara.click();
  await page.getByText('could not be loaded').waitFor();
  // The subject is written while the permissions are missing. Loading them again changes the form,
  // and the text must outlast that.
  await page.getByLabel('Subject').fill('Swimming');
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('checkbox', { name: 'Parent' }).click();
  await expect.poll(() => page.getByLabel('Subject').inputValue()).toBe('Swimming');
});

test('sends a broadcast to whole classes and to some students, after a change of the recipients', async ({
  page,
  school,
  requests,
}) => {
  await openMessages(page, school, 'teacher');
  await page.getByText('BROADCASTS').click();
  await page.getByRole('button', { name: 'New Broadcast' }).click();
  await page.getByRole('button', { name: 'Students' }).click();
  // If the teacher deselects everybody before the form opens, it doesn't open.
  await page.getByRole('checkbox', { name: 'Grade 8 - A' }).click();
  const permissions = school.faults.hold('quick_contacts');
  await page.getByRole('button', { name: 'Continue' }).click();
  await permissions.arrived;
  await page.getByRole('checkbox', { name: 'Grade 8 - A' }).click();
  // The listener is set up before the release, so the response can't slip past it. After it, the
  // form has had its chance to open with nobody selected.
  const reply = page.waitForResponse(/quick_contacts/);
  permissions.release();
  await reply;
  // These checkboxes are on the page of the recipients, so the clicks also prove that the form has
  // stayed closed. "Grade 8 - A" was deselected above and is selected again here.
  for (const name of ['Grade 5 - A', 'Grade 8 - A', 'Grade 5 - B'])
    await page.getByRole('checkbox', { name }).click();
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.getByText('Students : 33').waitFor();
  await page.getByLabel('Subject').fill('Swimming');
  await page.getByLabel('Message', { exact: true }).fill('Bring a towel.');
  // Keeps the attachment uploading while the teacher leaves the form to edit the recipients. It is
  // released after the return, and the sent message must still contain it.
  const upload = school.faults.hold('local/bucket');
  await page.getByRole('button', { name: 'Add Attachments' }).click();
  await page.getByRole('button', { name: 'Edit Recipients' }).click();

  // If this page closes, the text is lost. So the app asks the user.
  await back(page, 'page-new-broadcast');
  await page.locator('ion-alert').getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: /^Grade 5 - B/ }).click();
  // Both were selected with their class, so these clicks deselect them. 9 students of the class
  // remain, and the total falls from 33 to 31.
  for (const name of ['Adam Silva', 'Hana Kimura'])
    await page.getByRole('checkbox', { name }).click();
  await page.getByRole('button', { name: 'Add selected 9' }).click();
  await page.getByText('31 students selected.').waitFor();
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.getByText('Students : 31').waitFor();
  upload.release();
  await page.getByRole('checkbox', { name: 'Parent' }).click();
  await page.getByRole('button', { name: 'Send Message' }).click();
  await page.getByText('Swimming').waitFor();

  // The appearance of the subject above means that the broadcast has been sent, so its request is
  // on record by now.
  const [sent] = requests.filter(({ url }) => url.includes('create_broadcast_message'));
  const { recipients, ...message } = (await sent.json()) as { recipients: object };
  // The expected students of the class that was selected in part, taken from the school's data and
  // not from the page.
  const ids = school.schools[0].students
    .filter(({ batch, full_name }) => batch.id === 12 && !/Adam|Hana/.test(full_name))
    .map(({ user_id }) => user_id);
  // A whole class is sent as "all", a partly selected one as the list of its students' ids.
  expect(recipients).toEqual({ batches: { 11: 'all', 12: ids, 13: 'all' } });
  // "both" results from ticking "Parent" in addition to the students. Other properties may be
  // present, but the list of attachments must have exactly this one.
  expect(message).toMatchObject({
    subject: 'Swimming',
    body: 'Bring a towel.',
    is_group_message: true,
    can_reply: false,
    message_to: 'both',
    attachments: [{ attachment_name: 'slip.pdf' }],
  });
});

test('shows new responses to a broadcast while it is open', async ({ page, otherPage, school }) => {
  const phone = await openMessages(page, school, 'teacher');
  await page.getByText('BROADCASTS').click();
  // Makes the first load of the responses fail, so that "Try again" has to bring them.
  school.faults.add({ path: '?page=1', status: 500 });
  await page.getByText('Parents’ evening').click();
  await page.getByText('Responses').click();
  await page.getByText('Try again', { exact: true }).click();
  await page.getByText('Responses (25)').waitFor();

  await otherPage.bringToFront();
  await openSignedIn(otherPage, school, 'guardian', '/tabs/messages');
  await rows(otherPage).getByText('Parents’ evening').click();
  await box(otherPage).fill('We are ill.');
  await otherPage.getByRole('button', { name: 'Send' }).click();
  // Asks the server's records, since the push must not go out before the response is stored.
  await expect
    .poll(() =>
      mailOf(school.schools[0]).conversations.some(
        ({ messages }) => messages.at(-1)!.body === 'We are ill.',
      ),
    )
    .toBe(true);

  await page.bringToFront();
  await phone.push();
  await page.getByText('Responses (26)').waitFor();
  const responses = page.locator('page-broadcast ion-item-sliding');
  await expect.poll(() => responses.first().textContent()).toContain('We are ill.');
  // Index 1 is used for the deletions because the newest response, at index 0, is opened at the
  // end.
  const second = await responses.nth(1).locator('.name').textContent();
  const refusal = { success: false, error: 'Not today.' };
  school.faults.add({ path: 'apply_actions', status: 200, body: refusal });
  school.faults.add({ path: 'apply_actions', status: 0, afterStoring: true });
  // The two faults are used up in order. The refusal leaves 26. The second deletion is stored
  // though its reply gets lost, so 25 remain despite the error. The third meets no fault and
  // leaves 24.
  for (const { count, fault } of [
    { count: 26, fault: 'Not today.' },
    { count: 25, fault: 'Something went wrong' },
    { count: 24 },
  ]) {
    await deleteRow(responses.nth(1));
    await page.getByText(`Responses (${count})`).waitFor();
    if (fault) await toast(page, fault);
  }
  await expect.poll(() => responses.nth(1).locator('.name').textContent()).not.toBe(second);
  await responses.first().locator('person-row').click();
  await chat(page).getByText('We are ill.').waitFor();
  await back(page, 'page-chat-box');
  await expect.poll(() => address(page)).toBe('/tabs/messages');
});

test('keeps nothing of a discarded broadcast for the next message', async ({ page, school }) => {
  await openMessages(page, school, 'admin');
  await page.getByText('BROADCASTS').click();
  await page.getByRole('button', { name: 'New Broadcast' }).click();
  await page.getByRole('button', { name: 'Employees' }).click();
  await page.getByRole('checkbox').first().click();
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.getByLabel('Subject').fill('Secret');
  await page.getByRole('button', { name: 'Edit Recipients' }).click();
  await back(page, 'page-new-broadcast');
  await page.getByRole('button', { name: 'Discard' }).click();

  await page.getByText('CONVERSATIONS').click();
  await page.getByRole('button', { name: 'New Message' }).click();
  await page.getByPlaceholder('Search').fill('adaeze');
  await page.locator('page-new-message').getByText('Adaeze Nwosu').click();
  await page.getByText('( Employee )').waitFor();
  // An empty subject alone wouldn't show whether other text was kept. Sending at once and being
  // asked for a subject and message does.
  await expect.poll(() => page.getByLabel('Subject').inputValue()).toBe('');
  await page.getByRole('button', { name: 'Send Message' }).click();
  await page.getByText('Enter a subject and message').waitFor();
});

test('opens the list instead of a page without its data', async ({ page, school }) => {
  // Both addresses belong to pages that need data from the page before. Opened directly, they have
  // none, so the list must appear.
  await openSignedIn(page, school, 'teacher', '/tabs/messages/new_broadcast/compose_message');
  await rows(page).first().waitFor();
  await page.goto('/tabs/messages/chat_box');
  await rows(page).first().waitFor();
  expect(address(page)).toBe('/tabs/messages');
});
