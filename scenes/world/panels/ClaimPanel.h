#pragma once
#include "base/Event.h"
#include "game/common/Game.h"

namespace game {
class CurrencyFlyFx;
}

namespace scenes {

// Shows the hourly income of the player's countries, and a button that pays the coins that wait. Coins fly from the
// button to `purse`.
class WorldV3ClaimPanelView : public engine::Component {
 public:
  // ---- placed in the scene ----
  base::Ref<engine::Button> claimButton;
  // `fillText`: coins per hour, and the most that can wait. `waiting`: time until the coins can be claimed.
  // `claimButtonText`: coins to claim.
  base::Ref<engine::Label> fillText, waiting, claimButtonText;
  base::Ref<engine::Slider> fill;  // the time until the coins can be claimed; runs empty
  base::Ref<engine::Picture> purse;
  base::Ref<game::CurrencyFlyFx> coinsParticles;
  float posYIn = -300, posYOut = 40;  // when hidden, and when shown

  base::Event<> ClaimClick;          // raised before the payment
  base::Vec2 CoinsPosition() const;  // start of the flying coins, on the canvas
  void SetEnabled(bool isEnabled);
  void ToggleShow(bool isShown, bool instantly);  // slides it in or out
  void UpdateView();

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnClaimClicked();
  int lastSecond_ = -1;
};

WorldV3ClaimPanelView& AddClaimPanel(engine::Rect& area);

}  // namespace scenes
