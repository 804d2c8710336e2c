#pragma once
#include <string>

#include "game/save/players/DevicePlayer.h"

namespace game {

// What is known about the player who plays on this device now. While the game runs, only these functions change it, and
// each stores its change at once. Other classes tell what has happened; ProgressArrival decides with it whose progress
// counts. Main thread only.
class CurrentPlayer {
 public:
  static DevicePlayer Get();

  // ---- what happens to the player ----
  static void NoteSignIn();        // call it before each attempt to sign in
  static void NoteNoLogin();       // the server says that the account on this device has no login
  static void NoteOtherAccount();  // the device has got another account, maybe without the player's doing
  // The account on this device has got this login, and takes over the local progress. Support may have removed the
  // account's former login.
  static void NoteLogin(const std::string& login);
  // The local progress and the account's are the same from now on. Ends the choice below.
  enum class Before { Same, NoProgress, OtherProgress };  // what the account had; OtherProgress was replaced
  static void NoteInStep(const std::string& account, const std::string& login, const std::string& progressId,
                         Before before);
  // Whether the account has the whole local progress. NoteSignIn says that it has not.
  static void NoteSaved(bool isSaved);
  static void NoteSignOut();
  static void NoteOtherName();  // after a sign-out, the new name shows that another person plays on
  // The login has no account any more: the player has deleted it on another device. The next login takes over the
  // progress. Does nothing after a sign-out, since somebody else may play on then.
  static void NoteEndedAccount();
  // The local progress and the account's belong to two persons: the player is a guest, and the resident.
  static void BecomeGuest();
  // Call it when the plan TakeAlong is carried out. The player goes on as a guest who has chosen Keep. A copy of the
  // player waits on this device, with the former login.
  static void TakeAlong();

  // ---- which progress counts when that of an account comes ----
  // Stores a plan until the account's progress is here: Merge, Replace, Keep or TakeAlong. Either the player has chosen
  // it, or it was clear. Ask means that the player has to choose. The plan holds for this account, and for `login` if
  // that later leads to another account. With an empty `account`, it holds for any account in this run of the program.
  // `replacedId`: the CloudWallet::ProgressId of what Keep or TakeAlong replaces, or NoProgress if the account surely
  // has nothing to replace.
  static constexpr const char* NoProgress = "none";
  static void Choose(ProgressPlan plan, const std::string& account, const std::string& login = "",
                     const std::string& replacedId = "");
  static void ForgetChoice();
  // Returns None if nothing was chosen for this account, and Ask if the choice no longer holds: the account has got
  // some other progress, or its player has won something here since, and the program was restarted. `idThere`: the id
  // of the progress that the account has now, or NoProgress.
  static ProgressPlan Chosen(const std::string& account, const std::string& login, const std::string& idThere = "");

  static void ResetStatics();  // call it when the program starts, not at a restart within the program
};

}  // namespace game
