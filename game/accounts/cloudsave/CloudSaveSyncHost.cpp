#include "game/accounts/cloudsave/CloudSaveSyncHost.h"

#include "base/Time.h"
#include "engine/platform/AppEvents.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/save/SaveData.h"

namespace game {

void CloudSaveSyncHost::OnFrame() {
  if (base::Uptime() < nextTick_) return;
  nextTick_ = base::Uptime() + TickSeconds;
  CloudSaveSync::Tick(false);
}

// AppEvents::Pause comes after every component's OnPause, so that data that OnPause stores is uploaded, too. The save
// is also compared when the player returns: the device may have been let into the network of a café.
void CloudSaveSyncHost::OnCreated() { AppEvents::Pause.Add(this, &CloudSaveSyncHost::SetPaused); }

void CloudSaveSyncHost::SetPaused(bool paused) {
  if (paused) SaveData::FlushLocal(true);
  CloudSaveSync::Tick(true);
}

}  // namespace game
