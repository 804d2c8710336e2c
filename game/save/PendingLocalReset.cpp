#include "game/save/PendingLocalReset.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/save/CloudSyncState.h"
#include "game/save/CloudWallet.h"
#include "game/save/DeviceProgress.h"
#include "game/save/LocalProgressWipe.h"
#include "game/save/SaveData.h"
#include "game/save/SaveFileStore.h"

namespace game {
using engine::Preferences;

static const std::string Key = "VTL_PendingLocalReset", FormerOwner = "VTL_PendingLocalResetFormerOwner";
enum Mode { ModeNone, ModeWipe, ModeApply, ModeApplyAlone };

static std::string PendingFolder() { return SaveData::Directory() + "/pending"; }

static void Request(Mode mode) {
  Preferences::Set(Key, mode);
  Preferences::Set(FormerOwner, CloudSyncState::Owner());
  Preferences::Save();
}

bool PendingLocalReset::IsPending() { return Preferences::GetInt(Key) != ModeNone; }
void PendingLocalReset::RequestWipe() { Request(ModeWipe); }
void PendingLocalReset::RequestApplyCurrent(bool erasesRest) {
  SaveData::EnsureLoaded();
  SaveData::FlushLocal(true);
  std::error_code ignored;
  std::filesystem::remove_all(PendingFolder(), ignored);  // a request that failed may have left some, now out of date
  try {
    for (const auto& section : SaveData::All()) SaveFileStore::Write(PendingFolder(), section->Name(), section->Json());
  } catch (...) {
    if (erasesRest) Request(ModeApplyAlone);  // with the sections as they are then
    throw;
  }
  Request(erasesRest ? ModeApplyAlone : ModeApply);
}

static void Try(const std::function<void()>& action) {
  try {
    action();
  } catch (...) {
    base::LogException("[PendingLocalReset]");
  }
}

// The copies that wait. With `orPresent`, a section without one stays as it is.
static std::vector<std::unique_ptr<SaveDataBase>> WhatComesBack(bool orPresent) {
  std::vector<std::unique_ptr<SaveDataBase>> all;
  for (const auto& section : SaveData::All()) {
    std::unique_ptr<SaveDataBase> one = SaveFileStore::ReadAs(PendingFolder(), section->Name(), *section);
    if (!one && !orPresent) continue;
    if (!one) {
      one = section->MakeNew();
      one->ReadJson(section->Json());
    }
    all.push_back(std::move(one));
  }
  return all;
}

void PendingLocalReset::ApplyIfPending() {
  const int mode = Preferences::GetInt(Key);  // one that nobody knows changes nothing
  if (mode == ModeNone) return;
  std::vector<std::unique_ptr<SaveDataBase>> sections;
  if (mode == ModeApply || mode == ModeApplyAlone) sections = WhatComesBack(mode == ModeApplyAlone);
  if (mode == ModeApplyAlone) DeviceProgress::SetAside(Preferences::GetText(FormerOwner));
  if (mode == ModeWipe || mode == ModeApplyAlone) Try(LocalProgressWipe::Run);
  if (mode == ModeWipe) CloudWallet::Forget();
  for (const auto& section : sections) {
    Try([&] { SaveData::Replace(*section); });  // on a full disk it counts all the same, and the others must follow
  }
  if (mode == ModeApplyAlone) DeviceProgress::BringBack(CloudSyncState::Owner());
  Preferences::Delete(FormerOwner);
  Preferences::Delete(Key);
  std::error_code error;
  if (Preferences::Save()) std::filesystem::remove_all(PendingFolder(), error);  // else the next start needs it again
  if (error) base::LogWarning("[PendingLocalReset] Could not delete pending: {}", error.message());
  SaveData::Unload();
  base::LogInfo("[PendingLocalReset] Applied {} at launch", mode == ModeWipe ? "wipe" : "restored save");
}

}  // namespace game
