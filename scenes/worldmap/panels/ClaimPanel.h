#pragma once
#include "game/Game.h"

namespace game {
class CurrencyFlyFx;
}

namespace scenes {

// What the player's countries earn in an hour, and a button that pays it. Coins fly from there to `purse`.
class WorldV3ClaimPanelView : public engine::Component {
 public:
  base::Ref<engine::Button> claimButton;
  base::Ref<engine::Label> yield, waiting;
  base::Ref<engine::Slider> time;
  base::Ref<engine::Picture> purse;
  base::Ref<game::CurrencyFlyFx> coins;

 private:
  void OnStart() override;
  void OnFrame() override;
  void UpdateView();
  void Claim();
  int lastSecond_ = -1;
};

WorldV3ClaimPanelView& AddClaimPanel(engine::Rect& area);

}  // namespace scenes
