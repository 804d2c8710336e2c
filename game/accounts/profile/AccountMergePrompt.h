#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/Time.h"
#include "game/accounts/profile/AccountPrompts.h"
#include "game/save/SaveDataBase.h"
#include "server/storage/IStorageService.h"

namespace game {

// For the popup "account-merge", whose result is an AccountConflictChoice.
struct AccountMergePopupData {
  int CurrentLevel = 0, IncomingLevel = 0;  // 0: nobody knows
  std::optional<base::Date> IncomingLastPlayed = {};
};

// What the other account has in the cloud.
struct IncomingSave {
  std::string Account = {}, Login = {};  // see DevicePlayers::Player; empty while unknown
  bool Known = false;
  bool HasData = false;
  int Level = 0;  // counted from 1; 0 when there is none
  std::optional<base::Date> LastPlayed = {};
  std::shared_ptr<const SaveDataBase> Progress = {}, Wallet = {};  // null where there is none

  // True if progress and wallet of the other account are the same as on this device.
  bool IsSameHere() const;
  static IncomingSave Parse(const server::IStorageService::Objects& objects);
};

// Decides between the account on this device and the one that a login leads to. The player is asked only if both have
// progress, if it is not the same, and if the progress on this device is not another person's.
class AccountMergePrompt : public IAccountMergePrompt {
 public:
  static constexpr const char* PopupId = "account-merge";
  static constexpr int PreviewTimeoutSeconds = 15;

  static void Register();  // once, at the start, on the main thread: there the player is asked, whoever wants to know
  static int CurrentLevel();  // that this device has reached
  base::SharedTask<server::AccountConflictChoice> ChooseAsync(server::AccountConflict conflict,
                                                              base::CancellationToken token) override;
  // Ends when the player is in no level and popups can open.
  static base::SharedTask<> AwaitHome(base::CancellationToken token = {});
  static base::SharedTask<server::AccountConflictChoice> ShowPopupAsync(AccountMergePopupData data,
                                                                        base::CancellationToken token);

 private:
  static base::SharedTask<server::AccountConflictChoice> ChooseHereAsync(server::AccountConflict conflict,
                                                                         base::CancellationToken token);
  static base::SharedTask<IncomingSave> ReadIncomingAsync(server::AccountConflict conflict,
                                                          base::CancellationToken token);
};

}  // namespace game
