#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {
class PlayerProfileView;
struct PlayerProfile;

// The offer of a race: rivals, goal, and a button that may cost a video.
class RaceModePopupStart : public Component {
 public:
  Ref<Button> playFree, playWithVideo, close;  // the scene connects them; SetupStarUI shows one of the play buttons
  std::vector<Ref<PlayerProfileView>> racers;
  Ref<PlayerProfileView> player;
  Ref<Label> ui_raceLevelText;

  struct Offer {
    const PlayerProfile& player;
    const std::vector<PlayerProfile>& rivals;
    int goal;  // the level after the last one of the race, from 0
    bool needsVideo;
  };
  void SetupStarUI(const Offer& offer);

 private:
  void OnCreated() override;
};

}  // namespace game
