#pragma once
#include <functional>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Lets a popup spring up when it opens and sink away when it closes. Runs while the game is paused.
class PopupTransition : public Component {
 public:
  Ref<Transform> target;  // what is scaled
  float duration = 0.25f;

  // Ends the one before, whose `completed` never comes.
  void Play(bool appearing, std::function<void()> completed = nullptr);
  void SetState(float scale, float alpha);
  void SetState(float scale);  // as opaque as it is large

 private:
  void OnDisabled() override;

  Playback running_;
};

}  // namespace game
