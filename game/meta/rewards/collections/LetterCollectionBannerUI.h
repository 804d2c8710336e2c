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
  Ref<Label> _word, _wordBg;  // the letters so far, over the whole word
  Ref<Group> _currency;       // what the word is worth
  Ref<Picture> _backgroundComplete;
  Ref<GameObject> _closedChest, _openChest;
  float _movementSpeed = 0.5f;  // seconds
  float _distance = 350;        // how far it slides down
  float _duration = 4;          // seconds until it goes

  int m_Quantity = 0;  // coins for a word
  Ref<CurrencyFlyFx> _coinFly;
  Ref<Component> m_DestinationPosition;  // of the coins, in a purse
  float _walletHideDelay = 0.5f;         // for a purse that was away before

  void ShowNotificationBanner(const std::string& word, int progress);

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnDisabled() override;
  void FinishCollect();
  void PayCoins();
  void ShowCoins();
  void SlideTo(float y);
  void Reset();

  Ref<Rect> area;
  Vec2 _hiddenAnchoredPosition;
  Playback _moveTween, steps;
};

}  // namespace game
