#pragma once
#include <string_view>

#include "engine/scene/GameObject.h"
#include "game/Game.h"
#include "game/kits/ClassName.h"

namespace game {

// Copies the template of this name below the object "GameManagers". Unless a scene has one, it is made and stays
// between scenes. None, with an error in the log, when there is no such template, or no manager in it.
Ref<GameObject> CreateGameManager(std::string_view name, bool (*hasManager)(const GameObject&));

// A manager that is made when it is first asked for, from the template that is named like its class, and stays.
template <class T>
class BaseGameManager : public Component {
 public:
  static Ref<T> GetInstance() {
    static Ref<T> instance;
    static bool isWaking = false;
    if (instance) return instance;
    if (isWaking) return First<T>();  // its own OnCreated asks, or that of something in its template
    isWaking = true;
    const auto hasManager = [](const GameObject& object) { return static_cast<bool>(object.Get<T>()); };
    if (const Ref<GameObject> made = CreateGameManager(ClassName<T>(), hasManager)) instance = made->Get<T>();
    isWaking = false;
    return instance;
  }
};

}  // namespace game
