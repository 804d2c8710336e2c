#pragma once
#include <functional>
#include <optional>

#include "game/common/Game.h"
#include "game/home/leagues/ChestRewardData.h"

namespace game {
class LeagueLeaderboardView;
class SkinData;
class SkinRewardButtonsTypeSwitch;
class TrophyChest;
struct League;

// Shows the chest that the player gets for completing a league. The chest contains a new ball or coins.
class LeagueRewardPanel : public Component {
 public:
  // ---- set in the scene ----
  Ref<LeagueLeaderboardView> league;
  Ref<TrophyChest> chest;
  Ref<Picture> bgRenderer;  // the light behind the chest
  Ref<Rect> prize;          // comes out of the chest; contains `ball` or `coinPanel`
  Ref<GameObject> ball;
  std::function<void(const SkinData& skin)> showBall;  // shows the won ball; may be empty
  Ref<Label> coinPanel;
  Ref<Label> title;                    // may be null
  Ref<Button> claimButton, closeArea;  // `closeArea` covers the screen
  Ref<SkinRewardButtonsTypeSwitch> nextEquipButtons;
  // Used when no ball of the league's own type is left; unset: the chest has coins.
  std::optional<ESkinType> otherSkinType;
  float secondsToCoins = 2.3f;  // from the open chest to coins in the purse
  float secondsToBall = 1;      // from the open chest to a new ball

  // Fills and shows the panel. `coinsOnly`: the chest has coins, even if the player could still win a ball.
  void UpdateLeaguesRewardPanel(const League& completed, bool coinsOnly);
  void Claim();
  void EquipSkin();  // chooses the won ball, then closes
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
