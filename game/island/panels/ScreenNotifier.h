#pragma once
#include <string>

#include "game/common/Game.h"

namespace game {

// A short notice that rises and fades. A new notice replaces it.
class ScreenNotifier : public Component {
 public:
  Ref<Group> canvasGroup;
  Ref<Label> text;
  void ShowText(const std::string& text, float seconds = 0.6f);  // `seconds`: between rising and fading
  void Hide();  // call when the player leaves the screen: the notice disappears at once

 private:
  void OnStart() override;
  bool isShown_ = false;
};

}  // namespace game
