#include "game/common/save/DevicePlayer.h"

#include "game/common/save/SaveData.h"

namespace game {

ENUM_NAMES(DevicePlayer::SignIn, Unknown, Guest, SignedIn, SignedOut)
ENUM_NAMES(DevicePlayer::Origin, Own, Guest, DoubtfulGuest)
RECORD_FIELDS(DevicePlayer, number, login, account, progressId, signIn, hasTriedToSignIn, origin, joinedAtLevel, starts,
              left)

void DevicePlayer::NoteNoLogin() {
  if (signIn == SignIn::Unknown && account.empty()) signIn = SignIn::Guest;
}
void DevicePlayer::NoteSignIn() { hasTriedToSignIn = true; }
void DevicePlayer::NoteOtherAccount() {
  if (signIn != SignIn::Unknown || !account.empty()) return;
  signIn = SignIn::Guest;
  hasTriedToSignIn = true;  // as far as is known
}
void DevicePlayer::NoteTakeOver(bool isReplacing) {
  if (isReplacing && account.empty()) origin = Origin::DoubtfulGuest;
  if (!isReplacing && HasNoAccount() && !SaveData::IsFresh()) origin = Origin::Guest;
}
void DevicePlayer::NoteSignOut(bool hasWonWithAccount) {
  if (!account.empty()) signIn = SignIn::SignedOut;
  if (origin == Origin::DoubtfulGuest && hasWonWithAccount) origin = Origin::Guest;
}
void DevicePlayer::NoteEndedAccount() {
  if (signIn == SignIn::SignedOut) return;
  login.clear();
  signIn = SignIn::SignedOut;
  if (origin == Origin::Own) origin = Origin::Guest;
}

}  // namespace game
