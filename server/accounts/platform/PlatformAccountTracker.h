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

// Remembers who was signed in on the device's platform when the player's account was linked to it, and notices later
// that it is somebody else. Reading the platform takes only as long as the settings allow; then nobody can tell. From
// any thread.
class PlatformAccountTracker : public std::enable_shared_from_this<PlatformAccountTracker> {
 public:
  using Token = base::CancellationToken;
  using FindSource = std::function<std::shared_ptr<IPlatformAccountSource>(NakamaLoginType)>;  // none without one
  PlatformAccountTracker(PlatformAccountRecordStore store, FindSource findSource,
                         std::shared_ptr<const NakamaSettingsAsset> settings)
      : store_(std::move(store)),
        findSource_(base::Given(std::move(findSource), "providerManager")),
        settings_(base::Given(std::move(settings), "settings")) {}

  // ---- after a link ----
  base::SharedTask<> RecordAsync(NakamaLoginType loginType, std::string nakamaUserId, Token token = {});
  base::SharedTask<> RecordIfMissingAsync(NakamaLoginType loginType, std::string nakamaUserId, Token token = {});
  void Record(NakamaLoginType loginType, const std::string& nakamaUserId, const std::string& platformUserId) const;
  void Forget(NakamaLoginType loginType);  // also what is being recorded just now
  void Clear();                            // the same for all of them

  // ---- at each sign-in ----
  base::SharedTask<std::vector<PlatformAccountCheck>> CheckRecordedAsync(std::string nakamaUserId, Token token = {});
  base::SharedTask<PlatformAccountCheck> CheckAsync(NakamaLoginType loginType, std::string nakamaUserId,
                                                    Token token = {});  // of one login

 private:
  base::SharedTask<std::string> ReadCurrentAsync(NakamaLoginType loginType, Token token);  // empty for nobody

  const PlatformAccountRecordStore store_;
  const FindSource findSource_;
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const base::MainThread* const mainThread_ = base::MainThread::Current();  // where sources are asked
  std::mutex mutex_;
  std::map<NakamaLoginType, int> forgotten_;  // how often
  int cleared_ = 0;
};

}  // namespace server
