#pragma once
#include <string>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/parts/islanddata/TimelineRaidInfo.h"

namespace game {

// A raid in the timeline.
class TimelineEntry : public Component {
 public:
  // ---- set in the scene ----
  Ref<Picture> frame, playerIcon;
  Ref<Label> title, description, timeElapsed;
  Ref<GameObject> newIcon, revenged;
  Ref<Button> revengeButton;
  Color receivedAttackColor, receivedBlockedAttackColor;

  Event<const std::string&> OnRevengeClick;  // the rival's name

  struct Shown {
    std::string picture, title, description, timeElapsed;
    TimelineRaidData::RaidType type = TimelineRaidData::RaidType::NONE;
    bool isNew = false, canRevenge = false, isAvenged = false;
  };
  void SetData(const Shown& raid);
  void SetColor(TimelineRaidData::RaidType type);
  void SetRevengeButton(bool show);     // enables the button if a video is loaded now
  void SetRevengeStatus(bool avenged);  // shows or hides the mark `revenged`; true also hides the button

 private:
  void OnCreated() override;
};

}  // namespace game
