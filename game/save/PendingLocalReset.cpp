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

static const std::string key = "VTL_PendingLocalReset";
enum Mode { None, Wipe, Apply, ApplyAlone };

static std::string PendingFolder() { return SaveData::Directory() + "/pending"; }

static void Request(Mode mode) {
  Preferences::Set(key, mode);
  Preferences::Save();
}

bool PendingLocalReset::IsPending() { return Preferences::GetInt(key) != None; }
void PendingLocalReset::RequestWipe() { Request(Wipe); }
void PendingLocalReset::RequestApplyCurrent(bool erasesRest) {
  SaveData::EnsureLoaded();
  SaveData::FlushLocal(true);
  for (const auto& section : SaveData::All()) SaveFileStore::Write(PendingFolder(), section->Name(), section->Json());
  Request(erasesRest ? ApplyAlone : Apply);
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
    const std::unique_ptr<SaveDataBase> waiting = section->MakeNew();
    if (!SaveFileStore::ReadAs(PendingFolder(), *waiting)) continue;
    Try([&] { SaveData::Replace(*waiting); });  // on a full disk it counts all the same, and the others must follow
  }
}

void PendingLocalReset::ApplyIfPending() {
  const int mode = Preferences::GetInt(key);
  if (mode == None) return;
  if (mode == Wipe || mode == ApplyAlone) Try(LocalProgressWipe::Run);
  if (mode == Apply || mode == ApplyAlone) Try(PutBackWhatWaits);
  std::error_code error;
  std::filesystem::remove_all(PendingFolder(), error);
  if (error) base::LogWarning("[PendingLocalReset] Could not delete pending: {}", error.message());
  Preferences::Delete(key);
  Preferences::Save();
  SaveData::Unload();
  base::LogInfo("[PendingLocalReset] Applied {} at launch", mode == Wipe ? "wipe" : "restored save");
}

}  // namespace game
