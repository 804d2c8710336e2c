#include "game/save/PendingLocalReset.h"

#include <filesystem>

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/save/LocalProgressWipe.h"
#include "game/save/SaveData.h"
#include "game/save/SaveFileStore.h"

namespace game {
using engine::Preferences;

static const std::string key = "VTL_PendingLocalReset";
enum Mode { None, Wipe, Apply };

static std::string PendingFolder() { return SaveData::Directory() + "/pending"; }

static void Request(Mode mode) {
  Preferences::Set(key, mode);
  Preferences::Save();
}

bool PendingLocalReset::IsPending() { return Preferences::GetInt(key) != None; }
void PendingLocalReset::RequestWipe() { Request(Wipe); }
void PendingLocalReset::RequestApplyCurrent() {
  SaveData::EnsureLoaded();
  SaveData::FlushLocal(true);
  for (const auto& section : SaveData::All()) SaveFileStore::Write(PendingFolder(), section->Name(), section->Json());
  Request(Apply);
}

static void PutBackWhatWaits() {
  for (const auto& section : SaveData::All()) {
    const std::unique_ptr<SaveDataBase> waiting = section->MakeNew();
    if (SaveFileStore::Read(PendingFolder(), *waiting)) SaveData::Replace(*waiting);
  }
}

void PendingLocalReset::ApplyIfPending() {
  const int mode = Preferences::GetInt(key);
  if (mode == None) return;
  try {
    if (mode == Wipe) LocalProgressWipe::Run();
    if (mode == Apply) PutBackWhatWaits();
  } catch (...) {
    base::LogException("[PendingLocalReset]");
  }
  std::error_code error;
  std::filesystem::remove_all(PendingFolder(), error);
  if (error) base::LogWarning("[PendingLocalReset] Could not delete pending: {}", error.message());
  Preferences::Delete(key);
  Preferences::Save();
  SaveData::Unload();
  base::LogInfo("[PendingLocalReset] Applied {} at launch", mode == Wipe ? "wipe" : "restored save");
}

}  // namespace game
