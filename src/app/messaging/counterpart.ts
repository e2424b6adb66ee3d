import { Counterpart, CounterpartProfile } from './models';

/** How the other side of a conversation is shown; without a name, it is a deleted user. */
export interface ShownCounterpart {
  name?: string;
  photo?: string;
  /** "employee", "student", "guardian", "admin", or a role that the school has named itself. */
  role?: string;
}

export function shownCounterpart(counterpart?: Counterpart | null): ShownCounterpart {
  const profile = profileOf(counterpart?.profile);
  const role = (counterpart?.role ?? profile.role)?.trim();
  const { fullName, guardianName, profilePhoto: photo } = profile;
  if (counterpart?.isDeleted) return { name: fullName ?? guardianName, photo };
  const isGuardian = role?.toLowerCase() === 'guardian';
  return { name: isGuardian ? (guardianName ?? fullName) : fullName, photo, role };
}

/** Guardians who answer a broadcast come in another form than everybody else. */
function profileOf(profile: Counterpart['profile']): CounterpartProfile {
  if (!Array.isArray(profile)) return profile ?? {};
  const [guardian] = profile;
  return { guardianName: guardian?.guardian_name, profilePhoto: guardian?.profile_photo };
}
