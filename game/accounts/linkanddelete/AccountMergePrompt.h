#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/Time.h"
#include "game/accounts/linkanddelete/AccountPrompts.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/save/sections/SaveDataBase.h"
#include "server/storage/IStorageService.h"

namespace game {

// Data of the popup "account-merge", whose result is an AccountConflictChoice.
struct AccountMergePopupData {
  int CurrentLevel = 0, IncomingLevel = 0;  // 0: unknown
  std::optional<base::Date> IncomingLastPlayed = {};
  // True for progress that is deleted if the player chooses the other one. If the deleted progress is further, or its
  // level unknown, the popup asks once more.
  bool DeletesCurrent = false, DeletesIncoming = false;
};

// The other account's save in the cloud.
struct IncomingSave {
  std::string Account = {}, Login = {}, ProgressId = {};  // see DevicePlayer; empty while unknown
  bool Known = false;
  bool HasData = false;
  int Level = 0;  // counted from 1; 0 if there is none
  std::optional<base::Date> LastPlayed = {};
  std::shared_ptr<const SaveDataBase> Progress = {}, Wallet = {};  // null where there is none

  // True if progress and wallet of the other account are the same as on this device.
  bool IsSameHere() const;
  static IncomingSave Parse(const server::IStorageService::Objects& objects);
};

// Decides between the account on this device and the one that a login leads to. Does not ask the player if the local
// progress is another person's, or if it is a state of the other account's progress, as after a sign-out. Also does not
// ask if the other account's save shows that only one of the two has progress, or that both have the same.
class AccountMergePrompt : public IAccountMergePrompt {
 public:
  static constexpr const char* PopupId = GamePopupRequests::AccountMerge;
  static constexpr int PreviewTimeoutSeconds = 15;

  // Call it once at the start, on the main thread. The player is always asked on this thread, whichever thread calls
  // ChooseAsync.
  static void Register();
  static int CurrentLevel();  // the level that this device has reached, counted from 1
  base::SharedTask<server::AccountConflictChoice> ChooseAsync(server::AccountConflict conflict,
                                                              base::CancellationToken token) override;
  // Ends when popups can open, and the player is either at home or on the profile screen.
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
