#pragma once
#include <optional>

#include "base/Time.h"
#include "game/accounts/profile/AccountPrompts.h"
#include "game/ui/popups/GamePopupRequests.h"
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

  static IncomingSave Parse(const server::IStorageService::Objects& objects);
};

// Decides between the account on this device and the one that a login leads to. The player is asked only when both have
// progress, and when what is on this device is not another person's.
class AccountMergePrompt : public IAccountMergePrompt {
 public:
  static constexpr const char* PopupId = GamePopupRequests::AccountMerge;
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
