#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/meta/rewards/skins/SkinData.h"

namespace game {

// The price of the first ball, and how much more each later one costs.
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

// A way to win a ball, below a page of the shop.
class SkinBuyButton : public Component {
 public:
  ESkinType SkinType = ESkinType::CURRENCY;
  Ref<Label> buyButtonTxt;

  void ActivateBuyButton(bool shown);
  virtual bool IsOpen() const;                // and can be tapped, if it is for that
  virtual void UpdateBuyButton(SkinData&) {}  // a ball was tapped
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

// Lets chance decide which locked ball of the page it will be.
class LotteryButton : public SkinBuyButton {
 public:
  void BuySkin() override;

 protected:
  bool HasPrize() const;  // else he has them all
};

class CurrencySkinBuyButton : public LotteryButton {
 public:
  CurrencyData currencyData;

  void UpdatePrice();  // the next two
  void UpdateSkinPrice();
  void UpdateCurrencyButtonText();
  void BuySkin() override;
  void UnlockRandomSkin();  // free, but the next one costs more

 private:
  void OnCreated() override;
  void OnEnabled() override { UpdatePrice(); }
  void IncreaseFactor();
  void ShowWhetherEnough(int coins);
  int skinPrice_ = 0, skinPriceFactorCount_ = 0;
  Color enoughColor_;  // of the price, as its author wants it
};

// A video for a chance; then the next one takes some time.
class RVSkinBuyButton : public LotteryButton {
 public:
  Ref<GameObject> ready, waiting;  // what it shows
  Ref<Label> rVTimeText;

  bool IsOpen() const override;  // also while it counts
  void ShowSkinVideo();
  void OnRVEnd(bool success);
  void BuySkin() override;
  void UpdateBuyTimer(double remaining);
  bool CheckTimeLeft(double remaining);  // false: the wait is over, and the button ready
  void ChangeButtonState(bool ready);
  void ChangeRVState(bool ready);  // only what it shows

 private:
  void OnCreated() override;
  void OnEnabled() override;
};

// A video for coins.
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

// Tells for which feat a ball is given.
class AchievementSkinBuyButton : public SkinBuyButton {
 public:
  void UpdateBuyButton(SkinData& skin) override;
  void LaunchOpenAnimation() override { ActivateBuyButton(false); }

 private:
  void OnStart() override {
    if (!hasToldFeat_) ActivateBuyButton(false);
  }
  bool hasToldFeat_ = false;  // the first tap on a ball can also wake it
};

class TrophyRoadBuyButton : public SkinBuyButton {
 public:
  void LaunchOpenAnimation() override;
};

}  // namespace game
