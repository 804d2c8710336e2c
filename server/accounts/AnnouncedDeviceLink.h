#pragma once
#include <memory>
#include <mutex>

#include "sdk/identity/IIdentityService.h"
#include "server/accounts/IAccountClient.h"
#include "server/core/AnnouncedAccount.h"
#include "server/core/NakamaSettingsAsset.h"

namespace server {

enum class DeviceLinkOutcome {
  NotAttempted = 0,
  AlreadyLinked = 1,
  Linked = 2,
  OwnedByAnotherAccount = 3,
  Failed = 4,
  Refused = 5,
};

// The server tunes the game for an account only on devices that lead to it. This sees to it that the player's device
// does, each time the game hears of an account.
class AnnouncedDeviceLink : public std::enable_shared_from_this<AnnouncedDeviceLink> {
 public:
  struct Needs {
    std::shared_ptr<IAccountClient> accountClient = {};
    std::shared_ptr<IIdentityService> identityService = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::weak_ptr<IAnnouncedAccountGate> gate = {};
  };
  explicit AnnouncedDeviceLink(Needs needs) : needs_(std::move(needs)) {}

  void Start(const std::string& announcedUserId);  // main thread; nobody waits for it
  // Joins the attempt for this account, or starts one when there was none or it may go better now.
  base::SharedTask<DeviceLinkOutcome> EnsureStarted(const AnnouncedAccount& account);

 private:
  base::SharedTask<DeviceLinkOutcome> RunAsync(AnnouncedAccount account, std::string deviceId);
  base::SharedTask<DeviceLinkOutcome> LinkAsync(AnnouncedAccount account, std::string deviceId,
                                                base::CancellationToken token);
  const Needs needs_;
  std::mutex mutex_;
  AnnouncedAccount account_;
  base::SharedTask<DeviceLinkOutcome> attempt_;
};

}  // namespace server
