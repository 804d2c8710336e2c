/*
 * Keeps one component alive across scene changes and hands it out to other code. Instance returns
 * null until OnCreated has run.
 */
#include "spare/common/AppManager.h"

#include "base/Log.h"
#include "game/common/helpers/KeepFirst.h"

namespace game {

static Ref<AppManager> instance;
Ref<AppManager> AppManager::Instance() { return instance; }

void AppManager::OnCreated() {
  if (KeepFirst(instance, *this)) Object().KeepBetweenScenes();
}
void AppManager::OnStart() { LogInfo("<color=cyan>[AppManager.Awake]</color> message"); }

}  // namespace game
