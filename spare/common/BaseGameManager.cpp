/*
 * Builds a manager object from a named template and puts it below one shared holder. The holder is
 * looked up by name at each call, not remembered here.
 */
#include "spare/common/BaseGameManager.h"

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"

namespace game {

static GameObject& Holder() {
  static constexpr const char* name = "GameManagers";
  for (const Ref<Transform>& place : All<Transform>()) {
    if (place->Object().Name() == name) return place->Object();
  }
  GameObject& holder = Scenes::Active().AddObject(name);
  holder.KeepBetweenScenes();
  return holder;
}

Ref<GameObject> CreateGameManager(std::string_view name, bool (*hasManager)(const GameObject&)) {
  const Template found = Template::Named(std::string(name));
  // The template's own object is tested first, so a wrong template leaves no copy behind.
  if (found && hasManager(found.Prototype())) return found.Copy(Holder().Place());
  LogError("Prefab for game manager {} is not found", name);
  return nullptr;
}

}  // namespace game
