#pragma once
#include <functional>
#include <string>

#include "game/Game.h"

// Small components for menus.
namespace game {

// For a button: turns something on and off.
class ToggleSceneObject : public Component {
 public:
  bool playClickSound = false;  // for a control that has none of its own
  void ToggleTarget(GameObject& target);
};

// Does something a while after its object was enabled, each time, and also when the object was disabled meanwhile.
// Real time, also while nobody touches a calm screen.
class DelayedActionOnEnable : public Component {
 public:
  float delay = 0;
  std::function<void()> action;

 private:
  void OnEnabled() override;
};

class HapticOnEnable : public Component {
 public:
  int hapticType = 0;  // light, medium, heavy
  float delay = 0;

 private:
  void OnEnabled() override;
};

class OpenMoreGamesLink : public Component {
 public:
  std::string urlToShow;
  void ShowURL();
};

// There are no more games: hides its object.
class MoreGamesButton : public Component {
 private:
  void OnCreated() override;
};

// Puts the adverts for other games of ours above the navigation bar.
class CrossPromoPositionManager : public Component {
 public:
  Ref<Rect> crossPromoRect;

 private:
  void OnStart() override;
};

}  // namespace game
