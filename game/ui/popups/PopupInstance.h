#pragma once
#include "game/Game.h"

namespace engine {
class Canvas;
class Drawing;
}  // namespace engine

namespace game {
class PopupView;
struct PopupDefinition;

// The objects of one popup, on the screen or kept for the next time.
struct PopupInstance {
  const PopupDefinition* Definition = nullptr;
  Ref<GameObject> Root = nullptr;  // carries canvas and group, and holds backdrop and view
  Ref<engine::Canvas> Canvas = nullptr;
  Ref<engine::Group> Group = nullptr;
  Ref<engine::Drawing> Backdrop = nullptr;
  Ref<PopupView> View = nullptr;
  bool Covered = false;        // another popup stands above it
  std::uint64_t LastUsed = 0;  // the latest one that was put away has the highest number

  bool IsThere() const { return Root && View; }
};

}  // namespace game
