import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { CommonService } from '../feedback/common.service';
import { FailureRules, Failures } from './failures.service';
import { Outdated, Refusal } from './reply';

const status = (status: number) => new HttpErrorResponse({ status });
const TUTORIAL = '/tutorial';

describe('Failures', () => {
  it.each<{ error: unknown; rules?: FailureRules; reaction: unknown[] }>([
    { error: status(500), rules: { otherwise: 'a.b' }, reaction: ['toast.error_try_again_later'] },
    { error: status(404), reaction: [] },
    { error: status(0), rules: { otherwise: 'a.b' }, reaction: ['a.b'] },
    { error: new Refusal({}), rules: { otherwise: 'a.b' }, reaction: ['a.b'] },
    { error: new Outdated(), rules: { otherwise: 'a.b' }, reaction: [] },
    { error: status(403), rules: { forbidden: 'stay' }, reaction: [] },
    { error: status(403), reaction: ['root', TUTORIAL, { replaceUrl: true }] },
    {
      error: status(403),
      rules: { forbidden: 'replace', otherwise: 'a.b' },
      reaction: ['forward', TUTORIAL, { replaceUrl: true }],
    },
    {
      error: status(403),
      rules: { forbidden: 'push' },
      reaction: ['forward', TUTORIAL, { replaceUrl: false }],
    },
  ])('reacts to $error.name $error.status with $reaction', ({ error, rules, reaction }) => {
    const reactions: unknown[] = [];
    const navigate = (how: string) => (url: string, options: object) =>
      reactions.push(how, url, options);
    const navigation = { navigateRoot: navigate('root'), navigateForward: navigate('forward') };
    const common = { presentToast: (key: string) => reactions.push(key) };
    TestBed.configureTestingModule({
      providers: [
        { provide: NavController, useValue: navigation },
        { provide: CommonService, useValue: common },
      ],
    });
    TestBed.inject(Failures).show(error, rules);
    expect(reactions).toEqual(reaction);
  });
});
