#pragma once
#include <cstdint>
#include <string>

#include "base/Record.h"

namespace game {

// What happens to the progress on this device when an account's progress comes.
enum class ProgressPlan {
  None,
  Merge,         // both are merged
  Replace,       // the account's progress replaces the local one
  Keep,          // the local progress replaces the account's
  TakeAlong,     // the same, and a copy of the local progress waits here for the player's former login
  ChangePlayer,  // the local progress waits here for its owner, and another player begins
  Ask,           // the player has to say which progress counts
  Leave,         // the game signs out: the account belongs to somebody else
};

// A player who has data on this device (see DevicePlayers), and what is known about whose progress this data is.
// ProgressArrival decides with it what happens when an account's progress comes.
struct DevicePlayer {
  enum class SignIn {
    Unknown,    // the game does not know yet if the player has an account: a new player, or one of an earlier release
    Guest,      // the player has no account
    SignedIn,   // the local save is in step with that of `account`
    SignedOut,  // the player plays on without the account
  };
  // Who began the progress. If it was a guest, and an account has taken it over, then guest and account may be two
  // persons, such as the phone's owner and a friend who has signed in there. So this progress is never replaced by the
  // account's: it waits on the device, as a guest's again.
  enum class Origin {
    Own,            // the player of the account, or a guest who has no account yet
    Guest,          // a guest
    DoubtfulGuest,  // a guest, and it has replaced the account's own progress, maybe by mistake. The doubt ends at the
                    // sign-out if the player has won a level with the account
  };

  // See CurrentPlayer::Choose.
  struct Choice {
    ProgressPlan plan = ProgressPlan::None;
    std::string account = {}, login = {};
    std::string given = {};  // the local progress at the time of the choice
    std::string replacedId = {}, newId = {};
    static const base::Record& Fields();
  };

  int number = 1;
  std::string login = {};       // fingerprint of the player's login; empty for a guest, and while it is unknown
  std::string account = {};     // the account with whose save the local one is in step; empty if there is none
  std::string progressId = {};  // CloudWallet::ProgressId of that account
  SignIn signIn = SignIn::Unknown;
  // False again after a sign-out. Stays true after a failure, since the server may have linked the login without an
  // answer. If a guest who has never tried gets an account with a login, another device has linked it.
  bool hasTriedToSignIn = false;
  Origin origin = Origin::Own;
  // The highest level when the account took over this progress, or when the player chose between the two. See
  // DevicePlayers::HasWonWithAccount. -1: unknown.
  int joinedAtLevel = -1;
  // The account had taken over a guest's progress, and the player has signed out before winning a level with it. The
  // login was probably picked by mistake, or belongs to a friend.
  bool hasLeftAtOnce = false;
  // True from each sign-in, and from each question which progress counts, until the server has the whole progress.
  bool isUnsaved = false;
  Choice choice = {};
  std::int64_t starts = 0;  // how often the game was started with this player
  std::int64_t left = 0;    // a count of player changes: the player with the highest number left last

  bool IsKnownAs(const std::string& otherLogin) const { return !login.empty() && login == otherLogin; }
  // Returns true if this account and this login belong to another person. An account may have two logins, a Google and
  // an Apple one, so with the same account it is the same person.
  bool IsNot(const std::string& otherAccount, const std::string& otherLogin) const {
    const bool isSameAccount = !account.empty() && account == otherAccount;
    return !isSameAccount && !login.empty() && !otherLogin.empty() && login != otherLogin;
  }
  // Returns true if the player has used this account or this login here.
  bool HasUsed(const std::string& otherAccount, const std::string& otherLogin) const {
    return account == otherAccount || IsKnownAs(otherLogin);
  }
  bool HasNoAccount() const { return login.empty() && account.empty(); }
  bool IsGuest() const { return signIn == SignIn::Guest; }
  bool HasNeverSignedIn() const { return HasNoAccount() && IsGuest() && !hasTriedToSignIn; }
  bool MayBeGuests() const { return origin != Origin::Own; }  // the progress may belong to another person
  bool IsDoubtful() const { return origin == Origin::DoubtfulGuest; }
  // Returns true if the player has signed out of an account that had a guest's progress by mistake. A new account is
  // then the guest's own.
  bool IsGuestAgain() const { return signIn == SignIn::SignedOut && (IsDoubtful() || hasLeftAtOnce); }
  // Returns false for a guest, and after a sign-out: somebody else may play on then, who does not have this login.
  bool CanComeBack() const { return !HasNoAccount() && signIn != SignIn::SignedOut; }

  static const base::Record& Fields();
};
const base::EnumNames& NamesOf(ProgressPlan);
const base::EnumNames& NamesOf(DevicePlayer::SignIn);
const base::EnumNames& NamesOf(DevicePlayer::Origin);

}  // namespace game
