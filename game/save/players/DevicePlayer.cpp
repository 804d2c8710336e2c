#include "game/save/players/DevicePlayer.h"

namespace game {

ENUM_NAMES(ProgressPlan, None, Merge, Replace, Keep, TakeAlong, ChangePlayer, Ask, Leave)
ENUM_NAMES(DevicePlayer::SignIn, Unknown, Guest, SignedIn, SignedOut)
ENUM_NAMES(DevicePlayer::Origin, Own, Guest, DoubtfulGuest)
RECORD_FIELDS(DevicePlayer::Choice, plan, account, login, given, replacedId, newId)
RECORD_FIELDS(DevicePlayer, number, login, account, progressId, signIn, hasTriedToSignIn, origin, joinedAtLevel,
              hasLeftAtOnce, isUnsaved, choice, starts, left)

}  // namespace game
