#pragma once
#include <functional>
#include <string>

#include "game/Game.h"

namespace game {
class CurrencyFlyFx;
class SkinData;
class SkinRewardButtonsTypeSwitch;
class TrophyChest;
class TrophyRoadCoinPanel;

enum class EGiftType { SOFTCURRENCY = 0, SKIN = 1 };

// What the popup of a chest shows: the offer to open it, and then what was in it.
class TrophyChestPanel : public Component {
 public:
  // ---- placed by the author ----
  Ref<TrophyChest> chest;
  Ref<Label> title, promise;  // of the offer: that there is a chest, what it holds
  Ref<Button> claim, claimWithVideo, noThanks;
  Ref<Picture> ball;  // comes out of the chest
  Ref<GameObject> ballTitle;
  std::function<void(const SkinData&)> showBall;  // in `ball`, with its name in the title
  Ref<SkinRewardButtonsTypeSwitch> nextEquipButtons;
  Ref<GameObject> purse;  // while coins fly into it
  Ref<Rect> purseIcon;
  Ref<TrophyRoadCoinPanel> coinCount;
  Ref<Label> coinGain;
  Ref<CurrencyFlyFx> coinFly;
  float secondsToCoins = 2;    // from the open chest to the coins that it pays
  float secondsToRead = 2.5f;  // and from there to the end
  // From there to a ball, to the coins that come with it in a word hunt, and to the ways on.
  float secondsToBall = 1.5f, secondsToCoinsOfHunt = 2, secondsToNext = 1;

  struct Offer {
    bool hasSkin = false;
    int coins = 0;  // when there is no ball in it
    bool isFree = false;
    bool canWatch = false;  // there is a video for it; else it is offered when it has loaded
    bool isEvent = false;   // the prize of a word hunt, which has a title of its own
  };
  void ShowOffer(const Offer& offer);
  void HideOffer();  // its buttons

  // Both open the chest. The player owns it already.
  void ShowSkin(const SkinData& skin, int coins = 0);
  void ShowCoins(int gain, std::function<void()> seen = {});  // without `seen` the ways on come with them
  void EndChestAnimation(EGiftType gift);  // the ways on; a ball can be put on when the player has it

 private:
  void OnCreated() override;
  void OnDisabled() override;
  void Later(double seconds, std::function<void()> action);
  float OpenChest();
  void ShowBall(const SkinData& skin);
  void ShowGain(int gain);
};

}  // namespace game
