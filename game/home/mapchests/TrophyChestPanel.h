#pragma once
#include <functional>
#include <string>

#include "game/common/Game.h"
#include "game/parts/widgets/HastyTaps.h"

namespace game {
class CurrencyFlyFx;
class SkinData;
class SkinRewardButtonsTypeSwitch;
class TrophyChest;
class TrophyRoadCoinPanel;

enum class EGiftType { SOFTCURRENCY = 0, SKIN = 1 };

// The content of a chest's popup: the offer to open it, then the reward.
class TrophyChestPanel : public Component {
 public:
  // ---- set in the scene ----
  Ref<TrophyChest> chest;
  Ref<Label> title, promise;  // texts of the offer: the headline, and the content
  Ref<Button> claim, claimWithVideo, noThanks;
  Ref<GameObject> videoSign;  // may be null; on the closed chest if opening it costs a video
  Ref<Picture> ball;          // comes out of the chest
  Ref<GameObject> ballTitle;
  std::function<void(const SkinData&)> showBall;  // shows the ball in `ball`, and its name in `ballTitle`
  Ref<SkinRewardButtonsTypeSwitch> nextEquipButtons;
  Ref<GameObject> purse;  // hidden until coins fly into it
  Ref<Rect> purseIcon;
  Ref<TrophyRoadCoinPanel> coinCount;
  Ref<Label> coinGain;
  Ref<CurrencyFlyFx> coinFly;
  float secondsToCoins = 2;    // from the open chest to its coins
  float secondsToRead = 2.5f;  // from the coins to the callback of ShowCoins
  // Used by ShowSkin: from the open chest to the ball, to the coins beside it, and to the buttons, which never come
  // before these coins.
  float secondsToBall = 1.5f, secondsToCoinsWithBall = 2, secondsToNext = 1;

  struct Offer {
    bool hasSkin = false;
    int coins = 0;  // if there is no ball
    bool isFree = false;
    bool canWatch = false;  // a video is loaded; otherwise the offer waits for one
    bool isEvent = false;   // the prize of a word hunt, with its own title
  };
  void ShowOffer(const Offer& offer);
  void HideOffer();  // hides the buttons
  // False if the player may have tapped `noThanks` without seeing the choice: `claimWithVideo` is missing or has just
  // appeared, or the tap belongs to a series of quick taps.
  bool IsRefusalMeant() const;

  // Open the chest. The reward must be paid already. `coins`: those that come with the ball.
  void ShowSkin(const SkinData& skin, int coins = 0);
  void ShowCoins(int gain, std::function<void()> seen = {});  // without `seen`, also shows the buttons
  void EndChestAnimation(EGiftType gift);  // shows the buttons; a ball can be chosen if the player owns it

 private:
  void OnCreated() override;
  void OnDisabled() override;
  void JudgeTap();
  void Later(double seconds, std::function<void()> action);
  float OpenChest();
  void ShowBall(const SkinData& skin);
  void ShowGain(int gain);

  HastyTaps taps_;
  bool isTapHasty_ = false;
  double claimShownAt_ = 0;  // `claimWithVideo`; by Clock::ForegroundTime
};

}  // namespace game
