#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace game {
class CurrencyFlyFx;
}

namespace scenes {

// What the player's countries earn in an hour, and a button that pays it. Coins fly from there to `purse`.
class WorldV3ClaimPanelView : public engine::Component {
 public:
  // ---- placed by the author ----
  base::Ref<engine::Button> claimButton;
  base::Ref<engine::Label> fillText, waiting, claimButtonText;  // an hour's coins; how long; how many
  base::Ref<engine::Slider> fill;                               // the time that is left
  base::Ref<engine::Picture> purse;
  base::Ref<game::CurrencyFlyFx> coinsParticles;
  float posYIn = -300, posYOut = 40;  // hidden and shown

  base::Event<> ClaimClick;          // before it pays
  base::Vec2 CoinsPosition() const;  // where they start, on the canvas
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
