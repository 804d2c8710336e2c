#include "game/save/PendingLocalReset.h"

#include <filesystem>
#include <functional>

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/save/LocalProgressWipe.h"
#include "game/save/SaveData.h"
#include "game/save/SaveFileStore.h"

namespace game {
using engine::Preferences;

static const std::string Key = "VTL_PendingLocalReset";
enum Mode { ModeNone, ModeWipe, ModeApply, ModeApplyAlone };

static std::string PendingFolder() { return SaveData::Directory() + "/pending"; }

static void Request(Mode mode) {
  Preferences::Set(Key, mode);
  Preferences::Save();
}

bool PendingLocalReset::IsPending() { return Preferences::GetInt(Key) != ModeNone; }
void PendingLocalReset::RequestWipe() { Request(ModeWipe); }
void PendingLocalReset::RequestApplyCurrent(bool erasesRest) {
  SaveData::EnsureLoaded();
  SaveData::FlushLocal(true);
  for (const auto& section : SaveData::All()) SaveFileStore::Write(PendingFolder(), section->Name(), section->Json());
  Request(erasesRest ? ModeApplyAlone : ModeApply);
}

static void Try(const std::function<void()>& action) {
  try {
    action();
  } catch (...) {
    base::LogException("[PendingLocalReset]");
  }
}

static void PutBackWhatWaits() {
  for (const auto& section : SaveData::All()) {
    const auto waiting = SaveFileStore::ReadAs(PendingFolder(), section->Name(), *section);
    if (!waiting) continue;
    Try([&] { SaveData::Replace(*waiting); });  // on a full disk it counts all the same, and the others must follow
  }
}

void PendingLocalReset::ApplyIfPending() {
  const int mode = Preferences::GetInt(Key);
  if (mode == ModeNone) return;
  if (mode == ModeWipe || mode == ModeApplyAlone) Try(LocalProgressWipe::Run);
  if (mode == ModeApply || mode == ModeApplyAlone) Try(PutBackWhatWaits);
  std::error_code error;
  std::filesystem::remove_all(PendingFolder(), error);
  if (error) base::LogWarning("[PendingLocalReset] Could not delete pending: {}", error.message());
  Preferences::Delete(Key);
  Preferences::Save();
  SaveData::Unload();
  base::LogInfo("[PendingLocalReset] Applied {} at launch", mode == ModeWipe ? "wipe" : "restored save");
}

}  // namespace game
