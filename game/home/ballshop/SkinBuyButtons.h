#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/run/ballskins/SkinData.h"

namespace game {

// The price of a ball is the starting price times (1 + `m_IncreaseFactor` times the number of earlier purchases). The
// value in brackets is rounded to a whole number.
struct CurrencyData {
  ESkinType m_SkinType = ESkinType::CURRENCY;
  int m_StartingPrice = 300;
  float m_IncreaseFactor = 1;
  int PriceAfter(int purchases) const;
  static const Record& Fields();
};

struct CurrencyRVData {
  int m_GainCurrency = 100;  // coins for a video
};

// Base of the buttons below a page of the ball shop.
class SkinBuyButton : public Component {
 public:
  ESkinType SkinType = ESkinType::CURRENCY;
  Ref<Label> buyButtonTxt;

  void ActivateBuyButton(bool shown);
  virtual bool IsOpen() const;                // false if the button is hidden or grey
  virtual void UpdateBuyButton(SkinData&) {}  // call when a ball is tapped
  virtual void BuySkin() {}
  virtual void LaunchOpenAnimation();
  void FinishOpenAnimation() { openTween_.Finish(); }
  virtual void LaunchLockedAnimation();
  void SetButtonInteractability(bool on);

 protected:
  void OnCreated() override;
  void OnDisabled() override { FinishOpenAnimation(); }
  Ref<Button> buyButton_;

 private:
  Playback openTween_, lockedTween_;
};

// Wins a random locked ball of the page.
class LotteryButton : public SkinBuyButton {
 public:
  void BuySkin() override;

 protected:
  bool HasPrize() const;  // false if the player has all balls of the page
};

class CurrencySkinBuyButton : public LotteryButton {
 public:
  CurrencyData currencyData;

  void UpdatePrice();  // updates price and colour
  void UpdateSkinPrice();
  void UpdateCurrencyButtonText();
  void BuySkin() override;

  // ---- for callers outside this game ----
  void UnlockRandomSkin();  // free of charge, but raises the next price

 private:
  void OnCreated() override;
  void OnEnabled() override { UpdatePrice(); }
  void IncreaseFactor();
  void ShowWhetherEnough(int coins);
  int skinPrice_ = 0, skinPriceFactorCount_ = 0;
  Color enoughColor_;  // original colour of the price
};

// Shows a video. After each video, a locked ball of the page is drawn at random, and the video counts for this ball.
// The player wins the ball when as many videos have counted for it as it costs. The next video is available after a
// delay.
class RVSkinBuyButton : public LotteryButton {
 public:
  Ref<GameObject> ready, waiting;  // states of the button
  Ref<Label> rVTimeText;

  bool IsOpen() const override;  // also true while the button is grey during the delay
  void ShowSkinVideo();
  void OnRVEnd(bool success);
  void BuySkin() override;
  void UpdateBuyTimer(double remaining);
  bool CheckTimeLeft(double remaining);  // false: the delay is over, and the button is ready
  void ChangeButtonState(bool ready);    // false: also starts the delay
  void ChangeRVState(bool ready);        // shows `ready` or `waiting`

 private:
  void OnCreated() override;
  void OnEnabled() override;
};

// Gives coins for a video.
class CurrencyRVBuyButton : public SkinBuyButton {
 public:
  CurrencyRVData currencyRvData;

  void IncreaseCoinOnRV();
  void OnRVFinished(bool success);
  void LaunchOpenAnimation() override;
  void UpdateBuyText();

 private:
  void OnCreated() override;
  void OnEnabled() override;
};

// Shows the achievement that unlocks a ball.
class AchievementSkinBuyButton : public SkinBuyButton {
 public:
  void UpdateBuyButton(SkinData& skin) override;
  void LaunchOpenAnimation() override { ActivateBuyButton(false); }

 private:
  void OnStart() override {
    if (!hasToldFeat_) ActivateBuyButton(false);
  }
  bool hasToldFeat_ = false;  // true if a tap on a ball has shown this button before OnStart
};

class TrophyRoadBuyButton : public SkinBuyButton {
 public:
  void LaunchOpenAnimation() override;
};

}  // namespace game
