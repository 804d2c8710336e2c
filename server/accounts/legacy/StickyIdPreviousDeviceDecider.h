#pragma once
#include "server/accounts/legacy/PreviousDeviceIdServerSupport.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Decides whether this device signs in with its current id and names the old one beside it, so that the server leads
// both to the same account. Otherwise the device signs in with the old id. Main thread.
class StickyIdPreviousDeviceDecider : public std::enable_shared_from_this<StickyIdPreviousDeviceDecider> {
 public:
  explicit StickyIdPreviousDeviceDecider(std::shared_ptr<const NakamaSettingsAsset> settings)
      : settings_(base::Given(std::move(settings), "settings")) {}

  void StartAttempt();  // call it at each new sign-in; then ignores answers for earlier sign-ins
  void ResetServerSupport() { support_->Reset(); }
  // Returns true if the device names both ids. `eligible`: whether the migration allows this; if not, returns false
  // without asking the server. Also returns false if the server refuses the question. Fails after any other error; the
  // next call then asks again.
  base::SharedTask<bool> DecideAsync(std::shared_ptr<INakamaApiClient> client, bool eligible,
                                     base::CancellationToken token);
  bool ConsumeServerResolved();  // true if this sign-in has named both ids; false when called again

  // The steps of DecideAsync. Returns whether the settings allow both ids. If the settings leave this open, returns the
  // result of IsSupportedBoundedAsync.
  base::SharedTask<bool> IsEnabledAsync(std::shared_ptr<INakamaApiClient> client, base::CancellationToken token);
  // Asks the server whether it accepts both ids. Fails with TimeoutError if the answer takes too long.
  base::SharedTask<bool> IsSupportedBoundedAsync(std::shared_ptr<INakamaApiClient> client,
                                                 base::CancellationToken token);

 private:
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const std::shared_ptr<PreviousDeviceIdServerSupport> support_ = std::make_shared<PreviousDeviceIdServerSupport>();
  bool attemptUsedPreviousDeviceId_ = false;
  int attempt_ = 0;
};

}  // namespace server
