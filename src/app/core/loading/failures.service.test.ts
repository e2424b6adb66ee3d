import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { CommonService } from '../feedback/common.service';
import { FailureRules, Failures } from './failures.service';
import { Outdated, Refusal } from '../http/reply';

const status = (status: number, error?: object) => new HttpErrorResponse({ status, error });
const codes = (reason: string) => ({ NoYear: 'a.no_year' })[reason];
const AGAIN = 'toast.error_try_again_later';
const NOT_OPEN = 'toast.not_open_to_you';
const TUTORIAL = '/tutorial';

describe('Failures', () => {
  const create = (isToastNew = false) => {
    const reactions: unknown[] = [];
    const navigate = (direction: string) => (url: string, options: object) =>
      reactions.push(direction, url, options);
    const navigation = { navigateRoot: navigate('root'), navigateForward: navigate('forward') };
    const common = {
      presentToast: (key: string) => reactions.push(key),
      isToastNew: () => isToastNew,
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: NavController, useValue: navigation },
        { provide: CommonService, useValue: common },
      ],
    });
    return { failures: TestBed.inject(Failures), reactions };
  };

  it.each<{ error: unknown; rules?: FailureRules; reaction: unknown[] }>([
    { error: status(0), reaction: [AGAIN] },
    { error: new Refusal({ error: 'Too late' }), reaction: ['Too late'] },
    { error: status(422, { errors: { base: ['Too long'] } }), reaction: ['Too long'] },
    { error: status(500, { error: 'nil:NilClass' }), reaction: [AGAIN] },
    { error: new Outdated(), rules: { toast: 'a.b' }, reaction: [] },
    { error: status(500), rules: { toast: 'a.b' }, reaction: ['a.b'] },
    { error: status(422, { error: 'Too late' }), rules: { toast: null }, reaction: [] },
    { error: new Refusal({}), rules: { toast: null, refused: 'a.b' }, reaction: ['a.b'] },
    { error: status(0), rules: { toast: null, refused: 'a.b' }, reaction: [] },
    { error: status(500, { error: 'NoYear' }), rules: { toast: codes }, reaction: ['a.no_year'] },
    { error: status(500, { error: 'Other' }), rules: { toast: codes }, reaction: [AGAIN] },
    { error: status(403), rules: { forbidden: 'stay' }, reaction: [AGAIN] },
    {
      error: status(403),
      rules: { toast: null },
      reaction: ['root', TUTORIAL, { replaceUrl: true }, NOT_OPEN],
    },
    {
      error: status(403),
      rules: { forbidden: 'replace', toast: 'a.b' },
      reaction: ['forward', TUTORIAL, { replaceUrl: true }, 'a.b'],
    },
    {
      error: status(403),
      rules: { forbidden: 'push' },
      reaction: ['forward', TUTORIAL, { replaceUrl: false }, NOT_OPEN],
    },
  ])('reacts to $error.name $error.status with $reaction', ({ error, rules, reaction }) => {
    const { failures, reactions } = create();
    failures.show(error, rules);
    expect(reactions).toEqual(reaction);
  });

  it('mentions no failure if the server has not replied', () => {
    const { failures, reactions } = create();
    for (const error of [status(0), status(422, { error: 'Too late' }), status(500)])
      failures.mention(error);
    expect(reactions).toEqual(['Too late', AGAIN]);
  });

  it('keeps a new toast when it mentions a failure', () => {
    const { failures, reactions } = create(true);
    failures.mention(status(500));
    expect(reactions).toEqual([]);
  });
});
