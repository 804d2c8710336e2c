#pragma once
#include <string_view>

#include "engine/scene/GameObject.h"
#include "game/common/Game.h"
#include "game/common/helpers/ClassName.h"

namespace game {

// Copies the template with this name below the object "GameManagers", which is created if necessary and survives
// changes of scene. Returns null and logs an error if there is no such template, or if `hasManager` returns false for
// the template's object.
Ref<GameObject> CreateGameManager(std::string_view name, bool (*hasManager)(const GameObject&));

// A manager that the first call of GetInstance creates from the template with the name of its class. It survives
// changes of scene.
template <class T>
class BaseGameManager : public Component {
 public:
  static Ref<T> GetInstance() {
    static Ref<T> instance;
    static bool isWaking = false;
    if (instance) return instance;
    // OnCreated of the manager, or of another object in its template, has called this function.
    if (isWaking) return First<T>();
    isWaking = true;
    const auto hasManager = [](const GameObject& object) { return static_cast<bool>(object.Get<T>()); };
    if (const Ref<GameObject> made = CreateGameManager(ClassName<T>(), hasManager)) instance = made->Get<T>();
    isWaking = false;
    return instance;
  }
};

}  // namespace game
