#pragma once
#include <vector>

#include "game/Game.h"

namespace engine {
class Drawing;
}

namespace game {
class LeagueLeaderboardView;
class LeaguesManager;
struct League;

// A league on the ladder. Behind the player its chest is open; his own stands out.
struct LeagueInfoSlot {
  Ref<Rect> area;
  Ref<Label> leagueName, playersPercentage;
  Ref<Picture> trophy, chest;
  Ref<Drawing> highlightBanner;
};

// All leagues, and where the player is among them.
class LeagueInfoPanel : public Component {
 public:
  Ref<LeagueLeaderboardView> sky;
  Ref<Label> playersPercentageText;
  Ref<Button> closeButton;
  std::vector<LeagueInfoSlot> slots;  // the lowest league first

  void Show(const LeaguesManager& leagues, bool closable);

 private:
  void OnCreated() override;
  void SetUpSlot(const LeagueInfoSlot& slot, const League& league, int distance);  // above the player's own
};

}  // namespace game
