import { Counterpart, CounterpartProfile } from './models';

/** The other person in a conversation, as the pages show them. A deleted user may have no name. */
export interface ShownCounterpart {
  name?: string;
  photo?: string;
  /** "employee", "student", "guardian", "admin", or the school's own name for a role. */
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

/** For a guardian who has responded to a broadcast, the server sends a list instead of a record. */
function profileOf(profile: Counterpart['profile']): CounterpartProfile {
  if (!Array.isArray(profile)) return profile ?? {};
  const [guardian] = profile;
  return { guardianName: guardian?.guardian_name, profilePhoto: guardian?.profile_photo };
}
