#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class CoinView;
class CurrencyFlyFx;

// Slides in when a letter is found, and shows the progress of the word. After the last letter, a chest opens and coins
// fly to the counter.
class LetterCollectionBannerUI : public SingletonMB<LetterCollectionBannerUI> {
 public:
  Ref<Label> word, wordBg;  // the found letters, over the whole word
  Ref<Group> currency;      // the word's reward
  Ref<Picture> backgroundComplete;
  Ref<GameObject> closedChest, openChest;  // may be null
  float movementSpeed = 0.5f;              // seconds
  float distance = 350;                    // how far the banner slides down
  float duration = 4;                      // seconds until the banner leaves

  int m_Quantity = 0;                  // coins for a word
  Ref<CurrencyFlyFx> coinFly;          // null: a complete word pays no coins
  Ref<Component> destinationPosition;  // target of the coins, in a CoinView
  float walletHideDelay = 0.5f;        // seconds until a counter that was hidden before hides again

  void ShowNotificationBanner(const std::string& word, int progress);
  virtual void Close();  // slides out
  // The CoinView that contains `destination`, or the scene's.
  static Ref<CoinView> FindWallet(Ref<Component> destination);
  static bool IsVisible(const CoinView& wallet);  // true if the player can see it

 protected:
  // Steps of the banner, for derived classes.
  virtual void ResetState();
  virtual void DelayedAnimation(const std::string& word, int progress);  // shows the new letter
  virtual void FinishCollect();                                          // called after the last letter

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnDisabled() override;
  void OpenChest(bool isOpen);
  void PayCoins();
  void ShowCoins();
  void ReleasePurse();
  void SlideTo(float y);

  Ref<Rect> area_;
  Vec2 hiddenAnchoredPosition_;
  Playback moveTween_, steps_, coins_;
  Ref<CoinView> waitingPurse_;  // the counter that the word's coins fly to; null once all have landed
};

}  // namespace game
