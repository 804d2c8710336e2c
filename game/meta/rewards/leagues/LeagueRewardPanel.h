#pragma once
#include <functional>
#include <optional>

#include "game/Game.h"
#include "game/meta/rewards/chests/ChestRewardData.h"

namespace game {
class LeagueLeaderboardView;
class SkinData;
class SkinRewardButtonsTypeSwitch;
class TrophyChest;
struct League;

// The chest at the top of a league. It holds a ball that the player has not got yet, or coins when there is none.
class LeagueRewardPanel : public Component {
 public:
  // ---- placed by the author ----
  Ref<LeagueLeaderboardView> league;
  Ref<TrophyChest> chest;
  Ref<Picture> bgRenderer;  // the light behind it
  Ref<Rect> prize;          // springs out of the chest, with one of the next two in it
  Ref<GameObject> ball;
  std::function<void(const SkinData& skin)> showBall;  // which one it is; may be missing
  Ref<Label> coinPanel;
  Ref<Label> title;                    // may be missing
  Ref<Button> claimButton, closeArea;  // the area is all over the screen
  Ref<SkinRewardButtonsTypeSwitch> nextEquipButtons;
  std::optional<ESkinType> otherSkinType;  // when no ball of the league's own kind is left; none: the chest holds coins
  float secondsToCoins = 2.3f;             // from the open chest to coins in the purse
  float secondsToBall = 1;                 // and to a new ball

  void UpdateLeaguesRewardPanel(const League& completed, bool coinsOnly);  // fills and opens it
  void Claim();
  void EquipSkin();  // the ball that was won; then it closes
  void CloseRewardPanel();

 private:
  void OnCreated() override;
  void DressChest(const League& completed);
  Routine Open(SkinData* skin);
  Routine UnlockSkin(SkinData& skin);
  Routine OnClaimCoins();

  SkinData* lastUnlockedSkin_ = nullptr;
  bool isOpening_ = false, onlyCoins_ = false;
  ChestRewardData reward_;
};

}  // namespace game
