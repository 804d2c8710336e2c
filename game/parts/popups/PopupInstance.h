#pragma once
#include "game/common/Game.h"

namespace engine {
class Canvas;
class Drawing;
}  // namespace engine

namespace game {
class PopupView;
struct PopupDefinition;

// The objects of one popup, either on the screen or in the cache.
struct PopupInstance {
  const PopupDefinition* Definition = nullptr;
  Ref<GameObject> Root = nullptr;  // has the canvas and the group, and contains backdrop and view
  Ref<engine::Canvas> Canvas = nullptr;
  Ref<engine::Group> Group = nullptr;
  Ref<engine::Drawing> Backdrop = nullptr;
  Ref<PopupView> View = nullptr;
  bool Covered = false;        // another popup is above this one
  std::uint64_t LastUsed = 0;  // higher for instances that were cached later

  bool IsThere() const { return Root && View; }
};

}  // namespace game
