#include "game/save/erasing/PendingLocalReset.h"

#include <filesystem>
#include <functional>
#include <memory>

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/SavedRecord.h"
#include "game/save/SaveData.h"
#include "game/save/SaveFileStore.h"
#include "game/save/erasing/LocalProgressWipe.h"
#include "game/save/merging/CloudReconcile.h"
#include "game/save/merging/CloudWallet.h"
#include "game/save/players/EarlierOwners.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS(PendingLocalReset::CloudSave, account, device, progressId, sections)

static const std::string Key = "VTL_PendingLocalReset", cloudSaveKey = "VTL_CloudSave";
enum Mode { ModeNone, ModeWipe, ModeApply };

static std::string PendingFolder() { return SaveData::Directory() + "/pending"; }

static void Request(Mode mode) {
  Preferences::Set(Key, mode);
  Preferences::Save();
}

bool PendingLocalReset::IsPending() {
  return Preferences::GetInt(Key) != ModeNone || DevicePlayers::IsChangeRequested();
}
void PendingLocalReset::RequestWipe() { Request(ModeWipe); }
void PendingLocalReset::RequestApplyCurrent() {
  SaveData::EnsureLoaded();
  SaveData::FlushLocal(true);
  std::error_code ignored;
  // A failed request may have left files that are now out of date.
  std::filesystem::remove_all(PendingFolder(), ignored);
  for (const auto& section : SaveData::All()) SaveFileStore::Write(PendingFolder(), section->Name(), section->Json());
  Request(ModeApply);
}
void PendingLocalReset::RequestPlayer(const DevicePlayer& next, const CloudSave& save) {
  DevicePlayers::RequestChange(next, {{cloudSaveKey, base::ToJson(save)}});
}

static void Try(const std::function<void()>& action) {
  try {
    action();
  } catch (...) {
    base::LogException("[PendingLocalReset]");
  }
}

static void ApplyStored() {
  for (const auto& name : SaveData::Names()) {
    const SaveDataBase& section = *SaveData::Find(name);
    const std::unique_ptr<SaveDataBase> stored = SaveFileStore::ReadAs(PendingFolder(), name, section);
    if (stored) Try([&] { SaveData::Replace(*stored); });  // takes effect even if a full disk refuses the file
  }
}

static void ApplyMode() {
  const int mode = Preferences::GetInt(Key);  // an unknown value changes nothing
  if (mode == ModeNone) return;
  if (mode == ModeWipe) Try(LocalProgressWipe::Run);
  if (mode == ModeWipe) CloudWallet::Forget();
  if (mode == ModeApply) ApplyStored();
  Preferences::Delete(Key);
  std::error_code error;
  // Keeps the folder if the preferences could not be saved: in this case the next start needs it again.
  if (Preferences::Save()) std::filesystem::remove_all(PendingFolder(), error);
  if (error) base::LogWarning("[PendingLocalReset] Could not delete pending: {}", error.message());
  SaveData::Unload();
  base::LogInfo("[PendingLocalReset] Applied {} at launch", mode == ModeWipe ? "wipe" : "restored save");
}

static void Restore(const PendingLocalReset::CloudSave& save, SaveDataBase& section, const std::string& json,
                    bool replaces) {
  if (section.Name() == WalletData().Name()) {
    CloudWallet cloud;
    if (cloud.ReadJson(json)) CloudWallet::Restore({save.account, save.device}, &cloud, replaces);
    return;
  }
  const std::unique_ptr<SaveDataBase> cloud = section.MakeNew();
  if (cloud->ReadJson(json)) CloudReconcile::Restore(section, cloud.get(), true, replaces, false);
}

// The cloud's save is stored together with the change of player: after a kill, either both are stored or neither.
static void ApplyCloudSave() {
  PendingLocalReset::CloudSave save;
  SavedRecord::Read(cloudSaveKey, save);
  DevicePlayer player = DevicePlayers::Current();
  // If both accounts are equal, the local progress belongs to this account and is not replaced.
  const bool replaces = player.account != save.account;
  for (const auto& [name, json] : save.sections) {
    if (SaveDataBase* section = SaveData::Find(name)) Try([&] { Restore(save, *section, json, replaces); });
  }
  if (player.account.empty()) player.joinedAtLevel = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL);
  player.account = save.account;
  player.progressId = save.progressId;
  Preferences::Delete(cloudSaveKey);
  DevicePlayers::SetCurrent(player);
}

void PendingLocalReset::ApplyIfPending() {
  EarlierOwners::TakeOver();
  ApplyMode();
  if (DevicePlayers::ApplyRequest()) {
    PlayerPrefsKeys::InvalidatePlayerValues();
    SaveData::Unload();
  }
  if (Preferences::Has(cloudSaveKey)) ApplyCloudSave();
}

}  // namespace game
