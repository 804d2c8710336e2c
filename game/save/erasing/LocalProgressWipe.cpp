#include "game/save/erasing/LocalProgressWipe.h"

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/save/SaveData.h"
#include "game/save/SaveFileStore.h"
#include "game/save/players/DevicePlayers.h"

namespace game {

// Overwrites the file if it cannot be deleted.
static void DeleteWorld() {
  const std::string folder = DevicePlayers::PlaceIn(engine::Files::PlayerFolder());
  try {
    SaveFileStore::Delete(folder, "WorldMap");
  } catch (...) {
    base::LogException("[LocalProgressWipe]");
    engine::Files::Write(SaveFileStore::PathFor(folder, "WorldMap"), "{}");
  }
}

void LocalProgressWipe::Run() {
  SaveData::DeleteAll();
  SaveData::Unload();
  DevicePlayers::Erase();
  engine::Preferences::SaveAnew();  // removes name and photo from the files, too
  DeleteWorld();
}

}  // namespace game
