#include "game/accounts/cloud/NakamaGate.h"

#include "engine/platform/Preferences.h"
#include "game/config/Config.h"
#include "game/config/RemoteConfigsLoader.h"
#include "game/config/ServiceConfigs.h"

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

}  // namespace game
