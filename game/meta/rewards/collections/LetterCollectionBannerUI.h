#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class CoinView;
class CurrencyFlyFx;

// Slides in when a letter was found, and shows how much of the word there is. With its last letter the chest beside it
// opens, and the coins fly to the purse.
class LetterCollectionBannerUI : public SingletonMB<LetterCollectionBannerUI> {
 public:
  Ref<Label> word, wordBg;  // the letters so far, over the whole word
  Ref<Group> currency;      // what the word is worth
  Ref<Picture> backgroundComplete;
  Ref<GameObject> closedChest, openChest;  // may be missing
  float movementSpeed = 0.5f;              // seconds
  float distance = 350;                    // how far it slides down
  float duration = 4;                      // seconds until it goes

  int m_Quantity = 0;                  // coins for a word
  Ref<CurrencyFlyFx> coinFly;          // none: a word pays nothing here
  Ref<Component> destinationPosition;  // of the coins, in a purse
  float walletHideDelay = 0.5f;        // for a purse that was away before

  void ShowNotificationBanner(const std::string& word, int progress);
  virtual void Close();                                         // slides away
  static Ref<CoinView> FindWallet(Ref<Component> destination);  // the purse around it, or else the scene's
  static bool IsVisible(const CoinView& wallet);                // somebody sees it now

 protected:
  // Steps of a banner, for those that show more.
  virtual void ResetState();
  virtual void DelayedAnimation(const std::string& word, int progress);  // the new letter is there
  virtual void FinishCollect();                                          // it was the last one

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
  Ref<CoinView> waitingPurse_;  // until all coins of the word have landed
};

}  // namespace game
