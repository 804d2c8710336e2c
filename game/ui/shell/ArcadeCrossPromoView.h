#pragma once
#include <string>

#include "game/ui/popups/PopupView.h"

namespace game {

// Shows our other games, with links to them.
class ArcadeCrossPromoView : public PopupView {
 public:
  std::string urlToShow;
  Ref<Button> playButton, closeButton;

 private:
  void OnInitialize() override;
};

}  // namespace game
