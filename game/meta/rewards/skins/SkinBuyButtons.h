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
  Ref<Label> m_BuyButtonTxt;

  void ActivateBuyButton(bool shown);
  virtual void UpdateBuyButton(SkinData&) {}  // a ball was tapped
  virtual void BuySkin() {}
  virtual void LaunchOpenAnimation();
  virtual void LaunchLockedAnimation();

 protected:
  void OnCreated() override;
  void OnDisabled() override { m_OpenTween.Finish(); }
  Ref<Button> m_BuyButton;

 private:
  Playback m_OpenTween, m_LockedTween;
};

// Lets chance decide which locked ball of the page it will be.
class LotteryButton : public SkinBuyButton {
 public:
  void BuySkin() override;
};

class CurrencySkinBuyButton : public LotteryButton {
 public:
  CurrencyData m_CurrencyData;

  void UpdatePrice();
  void BuySkin() override;
  void UnlockRandomSkin();  // free, but the next one costs more

 private:
  void OnCreated() override;
  void OnEnabled() override { UpdatePrice(); }
  void IncreaseFactor();
  void ShowWhetherEnough(int coins);
  int m_SkinPrice = 0, m_SkinPriceFactorCount = 0;
};

// A video for a chance; then the next one takes some time.
class RVSkinBuyButton : public LotteryButton {
 public:
  Ref<GameObject> m_Ready, m_Waiting;  // what it shows
  Ref<Label> m_RVTimeText;

  void ShowSkinVideo();
  void OnRVEnd(bool success);
  void BuySkin() override;
  void UpdateBuyTimer(double remaining);
  void ChangeButtonState(bool ready);

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void ChangeRVState(bool ready);
};

// A video for coins.
class CurrencyRVBuyButton : public SkinBuyButton {
 public:
  CurrencyRVData m_CurrencyRvData;

  void IncreaseCoinOnRV();
  void OnRVFinished(bool success);
  void LaunchOpenAnimation() override;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void UpdateBuyText();
};

// Tells for which feat a ball is given.
class AchievementSkinBuyButton : public SkinBuyButton {
 public:
  void UpdateBuyButton(SkinData& skin) override;
  void LaunchOpenAnimation() override { ActivateBuyButton(false); }

 private:
  void OnStart() override { ActivateBuyButton(false); }
};

class TrophyRoadBuyButton : public SkinBuyButton {
 public:
  void LaunchOpenAnimation() override;
};

}  // namespace game
