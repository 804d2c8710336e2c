#include "game/save/SaveDataHost.h"

#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/save/SaveData.h"

namespace game {

void SaveDataHost::Create(Scene& scene) {
  GameObject& host = scene.AddObject("SaveDataHost");
  host.KeepBetweenScenes();
  host.Add<SaveDataHost>();
}

void SaveDataHost::OnFrame() {
  if (!SaveData::IsLoaded() || Clock::RealTime() < nextFlush_) return;
  nextFlush_ = Clock::RealTime() + FlushIntervalSeconds;
  SaveData::FlushSoon();
}

void SaveDataHost::OnPause(bool paused) {
  if (!paused) return;
  SaveData::FlushLocal(true);
  Preferences::Save();
}

void SaveDataHost::OnQuit() { SaveData::FlushLocal(true); }

}  // namespace game
