#pragma once
#include <functional>
#include <string>

#include "game/common/Game.h"

// Small components for menus.
namespace game {

// For a button: activates or deactivates an object.
class ToggleSceneObject : public Component {
 public:
  bool playClickSound = false;  // for a control without a sound of its own

  // ---- for callers outside this game ----
  void ToggleTarget(GameObject& target);
};

// Runs `action` when `delay` seconds have passed since its object was enabled, even if the object is disabled by then,
// but not if it was destroyed. The delay runs in real time, also while the screen rests.
class DelayedActionOnEnable : public Component {
 public:
  float delay = 0;
  std::function<void()> action;

 private:
  void OnEnabled() override;
};

class HapticOnEnable : public Component {
 public:
  int hapticType = 0;  // 0 light, 1 light or medium as configured, 2 heavy
  float delay = 0;

 private:
  void OnEnabled() override;
};

class OpenMoreGamesLink : public Component {
 public:
  std::string urlToShow;

  // ---- for callers outside this game ----
  void ShowURL();
};

// Hides its object, the button that led to our other games. This game no longer shows it.
class MoreGamesButton : public Component {
 private:
  void OnCreated() override;
};

// Places the adverts for our other games above the navigation bar.
class CrossPromoPositionManager : public Component {
 public:
  Ref<Rect> crossPromoRect;

 private:
  void OnStart() override;
};

}  // namespace game
