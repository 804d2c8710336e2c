#pragma once
#include <memory>
#include <mutex>

#include "sdk/identity/IIdentityService.h"
#include "server/accounts/IAccountClient.h"
#include "server/core/session/AnnouncedAccount.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

enum class DeviceLinkOutcome {
  NotAttempted = 0,
  AlreadyLinked = 1,
  Linked = 2,
  OwnedByAnotherAccount = 3,
  Failed = 4,
  Refused = 5,
};

// Links the player's device to the account each time AccountAnnouncer announces an account to the game. The server
// tunes the game for an account only on devices that are linked to it.
class AnnouncedDeviceLink : public std::enable_shared_from_this<AnnouncedDeviceLink> {
 public:
  static constexpr std::int64_t DefaultAttemptTimeout = 4000;  // milliseconds
  struct Needs {
    std::shared_ptr<IAccountClient> accountClient = {};
    std::shared_ptr<sdk::IIdentityService> identityService = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<IAnnouncedAccountGate> gate = {};
    std::int64_t attemptTimeout = DefaultAttemptTimeout;
  };
  explicit AnnouncedDeviceLink(Needs needs);

  void Start(const std::string& announcedUserId);  // main thread; does not wait for the result
  // Joins the attempt for this account. Starts a new one if there is none, or if the last one has failed and a
  // repetition may help. Never fails.
  base::SharedTask<DeviceLinkOutcome> EnsureStarted(const AnnouncedAccount& announced);

 private:
  using Outcome = DeviceLinkOutcome;
  using Token = base::CancellationToken;
  static bool IsRetryable(const base::SharedTask<Outcome>& attempt);
  base::FreeTask<Outcome> RunAsync(AnnouncedAccount announced);
  base::FreeTask<Outcome> CheckAsync(AnnouncedAccount announced, std::string deviceId, Token token);
  base::FreeTask<Outcome> LinkAndVerifyAsync(AnnouncedAccount announced, std::string deviceId, Token token);
  static Outcome ClassifyLinkFailure(const AnnouncedAccount& announced, const std::string& device,
                                     const std::exception_ptr& failure);

  const std::shared_ptr<IAccountClient> accountClient_;
  const std::shared_ptr<sdk::IIdentityService> identityService_;
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const std::weak_ptr<IAnnouncedAccountGate> gate_;  // weak, since the gate keeps this object
  const std::int64_t attemptTimeout_;
  std::mutex mutex_;
  AnnouncedAccount attemptAccount_;
  base::SharedTask<Outcome> attempt_;
};

}  // namespace server
