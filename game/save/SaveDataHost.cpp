#include "game/save/SaveDataHost.h"

#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/save/SaveData.h"
#include "game/save/SaveVisits.h"

namespace game {

void SaveDataHost::Create(Scene& scene) {
  GameObject& host = scene.AddObject("SaveDataHost");
  host.KeepBetweenScenes();
  host.Add<SaveDataHost>();
}

void SaveDataHost::OnFrame() {
  const double now = Clock::ForegroundTime();  // also runs while the screen rests, so that changes are still written
  if (!SaveData::IsLoaded() || now < nextFlush_) return;
  nextFlush_ = now + FlushIntervalSeconds;
  SaveData::FlushSoon();
}

// AppEvents::Pause comes after every component's OnPause: by then the ball and the race have stored their data.
void SaveDataHost::OnCreated() { AppEvents::Pause.Add(this, &SaveDataHost::SetPaused); }

void SaveDataHost::SetPaused(bool paused) {
  if (!paused) return;
  SaveData::FlushLocal(true);
  SaveVisits::Count(SaveData::Directory());
}

void SaveDataHost::OnQuit() { SaveData::FlushLocal(true); }

}  // namespace game
