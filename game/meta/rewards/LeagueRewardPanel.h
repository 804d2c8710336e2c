#pragma once
#include <functional>

#include "game/Game.h"

namespace game {
class Confetti;
class LeagueLeaderboardView;
class SkinData;
class SkinRewardButtonsTypeSwitch;
struct League;

// The chest at the top of a league. It holds a ball that the player has not got yet, or coins when there is none.
class LeagueRewardPanel : public Component {
 public:
  // ---- placed by the author ----
  Ref<LeagueLeaderboardView> league;
  Ref<Picture> chest, openChest;
  Ref<Rect> prize;  // springs out of the chest, with one of the next two in it
  Ref<Picture> skinObject;
  std::function<void(const SkinData& skin)> showName;  // beside skinObject
  Ref<Label> coinPanel;
  Ref<Label> title;
  Ref<Button> claimButton, closeArea;  // the area is all over the screen
  Ref<SkinRewardButtonsTypeSwitch> nextEquipButtons;
  Ref<Confetti> fireworksFx;

  void UpdateLeaguesRewardPanel(const League& completed, bool coinsOnly);  // fills and opens it

 private:
  void OnCreated() override;
  void Claim();
  Routine Open(SkinData* skin);
  Routine OpenChest3d();
  Routine UnlockSkin(SkinData& skin);
  Routine OnClaimCoins();
  void CloseRewardPanel();

  bool isOpening = false, onlyCoins = false;
  int rewardAmount = 0;
};

}  // namespace game
