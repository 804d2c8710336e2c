#include "game/accounts/cloudsave/NakamaGate.h"

#include "engine/platform/Preferences.h"
#include "game/common/config/Config.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/ServiceConfigs.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/IAccountService.h"

namespace game {
using engine::Preferences;

static constexpr const char* LinkedKey = "VTL_HasLinkedAccount";

bool NakamaGate::HasLinkedAccount() { return Preferences::GetInt(LinkedKey) == 1; }

bool NakamaGate::ShouldRun() {
  return HasLinkedAccount() || (RemoteConfigsLoader::IsInitialized() && Config<VTL_CloudSaveConfig>().enabled);
}

void NakamaGate::SetLinked(bool linked) {
  if (linked == HasLinkedAccount()) return;
  linked ? Preferences::Set(LinkedKey, 1) : Preferences::Delete(LinkedKey);
  Preferences::Save();
}

base::SharedTask<bool> NakamaGate::IsSurelyUnlinkedAsync() {
  const auto account = sdk::MorvikTevlaServices::TryGet<server::IAccountService>();
  co_return !HasLinkedAccount() || (account && co_await account->HasNoLoginAsync());
}

}  // namespace game
