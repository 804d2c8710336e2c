#pragma once
#include <string>

namespace game {

// Remembers which progress counts when the player signs in with an account: that of this device, or that of the
// account. Either the player was asked, or the answer was clear. The answer holds for this one account.
class ProgressChoice {
 public:
  // The account's progress counts. With an empty `account`, the answer holds for any account in this run of the
  // program. With a `login` (see DevicePlayer), it still holds if this login later leads to another account.
  static void NoteAccount(const std::string& account, const std::string& login = "");
  static void NoteJoined(const std::string& account);  // both count: they are merged
  // The local progress counts, and replaces the account's, whose id is `replacedId`. See CloudWallet for these ids.
  static void KeepDevice(const std::string& account, const std::string& replacedId = "");
  static void Forget();
  // Returns true if the account's progress comes without another question. After a restart of the program, this holds
  // only while nothing was won or spent here since the answer.
  static bool IsAccount(const std::string& account, const std::string& login);
  static bool IsDevice(const std::string& account);  // after NoteJoined or KeepDevice
  static bool IsJoined(const std::string& account);  // after NoteJoined
  // Returns the id with which the local progress is uploaded after KeepDevice. `idThere` is the id of the progress that
  // the account has now. Returns an empty text if the account has got some other progress since KeepDevice: the local
  // progress must not replace that.
  static std::string NewProgressId(const std::string& account, const std::string& idThere);
  // Returns true if the last answer was about this account or login, whatever it was and whatever was won since.
  static bool WasAnswered(const std::string& account, const std::string& login);
  static void ResetStatics();  // call it when the program starts, not at a restart within the program
};

}  // namespace game
