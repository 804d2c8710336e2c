#pragma once
#include <string>

#include "game/ui/popups/PopupView.h"

namespace game {

// Shows other games of ours, and leads to them.
class ArcadeCrossPromoView : public PopupView {
 public:
  std::string urlToShow;
  Ref<Button> playButton, closeButton;

 private:
  void OnInitialize() override;
};

}  // namespace game
