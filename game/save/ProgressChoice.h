#pragma once
#include <string>

namespace game {

// The answer to "which progress?" when a player signs in: that of this device, or that of the account. It is noted
// before the server hears of it, and holds for this one account.
class ProgressChoice {
 public:
  // With an empty id: whichever account comes in this run of the program. With a login, see DevicePlayers, the answer
  // also holds when that leads to another account by then.
  static void NoteAccount(const std::string& account, const std::string& login = "");
  static void NoteDevice(const std::string& account);  // what is here and what the account has become one
  // What is here takes the place of the progress that the account has; see CloudWallet for its id.
  static void KeepDevice(const std::string& account, const std::string& replacedId = "");
  static void Forget();
  // The account's progress comes without another question. After a restart of the program only as long as nothing was
  // won or spent here since the answer.
  static bool IsAccount(const std::string& account, const std::string& login);
  static bool IsDevice(const std::string& account);
  static bool IsJoined(const std::string& account);  // after NoteDevice
  // After KeepDevice, as long as the account has that progress or a part of the new one: the id of the new one. Else
  // empty.
  static std::string NewProgressId(const std::string& account, const std::string& idThere);
  // The player has signed in with this account here, whatever the answer was and whatever was won since.
  static bool WasAnswered(const std::string& account, const std::string& login);
  static void ResetStatics();  // a new run of the program
};

}  // namespace game
