#pragma once
#include <string>

#include "game/parts/popups/PopupView.h"

namespace game {

// Advertises our other games. `playButton` opens `urlToShow`.
class ArcadeCrossPromoView : public PopupView {
 public:
  std::string urlToShow;
  Ref<Button> playButton, closeButton;

 private:
  void OnInitialize() override;
};

}  // namespace game
