#pragma once
#include "server/accounts/legacy/PreviousDeviceIdServerSupport.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Whether this device may sign in with today's id and name its old one beside it, so that the server leads both to the
// same account. Otherwise it signs in with the old id. Main thread.
class StickyIdPreviousDeviceDecider : public std::enable_shared_from_this<StickyIdPreviousDeviceDecider> {
 public:
  explicit StickyIdPreviousDeviceDecider(std::shared_ptr<const NakamaSettingsAsset> settings)
      : settings_(base::Given(std::move(settings), "settings")) {}

  void StartAttempt();  // with each new sign-in; answers for an earlier one count no more
  void ResetServerSupport() { support_->Reset(); }
  // Fails when nobody can tell, which the next try may.
  base::SharedTask<bool> DecideAsync(std::shared_ptr<INakamaApiClient> client, bool eligible,
                                     base::CancellationToken token);
  bool ConsumeServerResolved();  // whether this sign-in has named both; once

  // ---- the same without a sign-in: what the settings want, and what the server can do ----
  base::SharedTask<bool> IsEnabledAsync(std::shared_ptr<INakamaApiClient> client, base::CancellationToken token);
  base::SharedTask<bool> IsSupportedBoundedAsync(std::shared_ptr<INakamaApiClient> client,
                                                 base::CancellationToken token);

 private:
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const std::shared_ptr<PreviousDeviceIdServerSupport> support_ = std::make_shared<PreviousDeviceIdServerSupport>();
  bool attemptUsedPreviousDeviceId_ = false;
  int attempt_ = 0;
};

}  // namespace server
