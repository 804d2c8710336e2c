#pragma once
#include "base/SharedTask.h"

namespace game {

enum class SignOutOutcome { SignedOut = 0, PushFailed = 1, SignOutFailed = 2, NotAvailable = 3 };

// Signs the player out of the account on this device, once all progress is safe in the cloud. If the device's resident
// is another player, see DevicePlayers, the game then restarts with the resident's progress as soon as the popups are
// closed, even in the middle of a run. Otherwise the local progress stays.
class AccountSessionActions {
 public:
  static bool CanSignOut();
  static base::SharedTask<SignOutOutcome> SignOutAsync();  // unless it returns SignedOut, the player stays signed in
  // Signs out of an account that belongs to another person. The local progress was never in that account, and stays
  // here. Returns false if the player is still signed in.
  static base::SharedTask<bool> LeaveStrangersAccountAsync();
  // Signs out of the account of a player who has borrowed the device, and returns it to the resident. Call it when the
  // account has lost its login: the profile then offers no sign-out. Also call it if the player has signed in, and then
  // does not choose a progress. If the server refuses, nothing changes.
  static base::SharedTask<> LeaveBorrowersAccountAsync();
  // Call it when the account has ended without a sign-out on this device, such as after its deletion on another one.
  // Opens the profile as soon as the player is at home, and says that the player is signed out. After that, returns the
  // device to the resident.
  static base::SharedTask<> TellOfEndedAccountAsync();
  // Restarts the game with the resident's progress, if the resident is another player. Does not interrupt a run. Call
  // it when the account of a player who is already signed out has ended.
  static base::SharedTask<> ReturnToResidentAsync();
  // Call it after a sign-out: the player goes on with an account that only this device leads to.
  static base::SharedTask<> StartGuestSession();
};

}  // namespace game
