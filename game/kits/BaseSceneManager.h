#pragma once
#include "game/Game.h"

namespace game {

// As SingletonMB, for managers of which each scene may bring its own: the first one counts.
template <class T>
class BaseSceneManager : public Component {
 public:
  static Ref<T> Instance() {
    static Ref<T> instance;
    if (!instance) instance = First<T>();
    return instance;
  }
};

}  // namespace game
