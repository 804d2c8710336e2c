#pragma once
#include <functional>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Scales a popup up and fades it in when it opens, and the reverse when it closes. Also while the game is paused.
// The closing is animated only if this component is on the object of the PopupView.
class PopupTransition : public Component {
 public:
  Ref<Transform> target;  // the object to scale
  float duration = 0.25f;

  // Stops an earlier animation, whose `completed` is then never called.
  void Play(bool appearing, std::function<void()> completed = nullptr);
  void SetState(float scale, float alpha);  // `alpha`: of this object's Group, if it has one
  void SetState(float scale);               // with alpha equal to the scale

 private:
  void OnDisabled() override;

  Playback running_;
};

}  // namespace game
