#pragma once
#include <memory>
#include <optional>
#include <string>

#include "server/auth/INakamaApiClient.h"
#include "server/core/NakamaSettingsAsset.h"

namespace server {

// Whether this device may sign in with today's id and name its old one beside it, so that the server leads both to the
// same account. Servers before version 1.4000 cannot do that: then it signs in with the old id. Main thread.
class StickyIdPreviousDeviceDecider {
 public:
  explicit StickyIdPreviousDeviceDecider(std::shared_ptr<const NakamaSettingsAsset> settings)
      : settings_(std::move(settings)) {}

  void StartAttempt();        // with each new sign-in; answers for an earlier one count no more
  void ResetServerSupport();  // the next server may be another one
  // Fails when nobody can tell, which the next try may.
  base::SharedTask<bool> DecideAsync(std::shared_ptr<INakamaApiClient> client, bool isEligible,
                                     base::CancellationToken token);
  bool ConsumeServerResolved();  // whether this sign-in has named both; once

  static std::optional<bool> IsAtLeastMinimum(const std::string& version);  // none for an unreadable one

 private:
  struct Attempt {
    bool usedBothIds = false, wasRefused = false;
  };
  base::SharedTask<bool> IsSupportedAsync(std::shared_ptr<INakamaApiClient> client, std::shared_ptr<Attempt> attempt,
                                          base::CancellationToken token);
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  std::shared_ptr<Attempt> attempt_ = std::make_shared<Attempt>();
  std::optional<bool> isSupported_;
};

}  // namespace server
