#pragma once
#include <functional>
#include <map>
#include <mutex>

#include "base/Errors.h"
#include "server/accounts/platform/PlatformAccountRecordStore.h"
#include "server/auth/INakamaAuthenticator.h"
#include "server/core/session/PlatformAccount.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Remembers which platform account was signed in on the device when the player's account was linked, and notices later
// if it is another one. If the platform does not answer within the time that the settings allow, its account counts as
// unknown. Thread-safe.
class PlatformAccountTracker : public std::enable_shared_from_this<PlatformAccountTracker> {
 public:
  using Token = base::CancellationToken;
  using FindSource = std::function<std::shared_ptr<IPlatformAccountSource>(NakamaLoginType)>;  // null if there is none
  PlatformAccountTracker(PlatformAccountRecordStore store, FindSource findSource,
                         std::shared_ptr<const NakamaSettingsAsset> settings)
      : store_(std::move(store)),
        findSource_(base::Given(std::move(findSource), "providerManager")),
        settings_(base::Given(std::move(settings), "settings")) {}

  // ---- after a link ----
  base::FreeTask<> RecordAsync(NakamaLoginType loginType, std::string nakamaUserId, Token token = {});
  base::FreeTask<> RecordIfMissingAsync(NakamaLoginType loginType, std::string nakamaUserId, Token token = {});
  void Record(NakamaLoginType loginType, const std::string& nakamaUserId, const std::string& platformUserId) const;
  void Forget(NakamaLoginType loginType);  // also drops a record that is being made now
  void Clear();                            // forgets all login types

  // ---- at each sign-in ----
  base::FreeTask<std::vector<PlatformAccountCheck>> CheckRecordedAsync(std::string nakamaUserId, Token token = {});
  base::FreeTask<PlatformAccountCheck> CheckAsync(NakamaLoginType loginType, std::string nakamaUserId,
                                                  Token token = {});  // checks one login type

 private:
  // Empty if nobody is signed in, or if the platform cannot be read.
  base::FreeTask<std::string> ReadCurrentAsync(NakamaLoginType loginType, Token token);

  const PlatformAccountRecordStore store_;
  const FindSource findSource_;
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const base::MainThread* const mainThread_ = base::MainThread::Current();  // sources are called on this thread
  std::mutex mutex_;
  std::map<NakamaLoginType, int> forgotten_;  // how often each was forgotten
  int cleared_ = 0;
};

}  // namespace server
