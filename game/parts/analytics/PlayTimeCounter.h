#pragma once
#include <string>

#include "base/Time.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Adds up the play time in the first days after the installation, and reports players with much play time. Lives as
// long as the program.
class PlayTimeCounter : public SingletonMB<PlayTimeCounter> {
 public:
  int d3SecondsPlaytime = 720, d7SecondsPlaytime = 840;
  std::string d3EventKey = "D3_12mins_playtime_android", d7EventKey = "D7_14mins_playtime_android";
  std::string d3AdjustKey = "q7hbx3", d7AdjustKey = "t2pvd8";

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnDestroyed() override { StorePlayTime(); }

 private:
  // An analytics event. Sent once, if the player has played long enough within `days` days after the installation.
  struct Milestone {
    int days;
    const char* sentKey;
    bool isSent = false;
  };

  void ReadInstallTime();
  void ReadSent(Milestone& milestone);
  // Returns true if this call reports the milestone.
  bool TryMilestone(Milestone& milestone, int seconds, const std::string& eventKey, const std::string& adjustKey);
  std::string UserDay() const;
  void StorePlayTime() const;

  Date installTime_;
  float playTime_ = 0;     // seconds
  double stoodStill_ = 0;  // total seconds for which the screen has rested, at the latest frame
  // The installation is on day 0. So day 3 ends after four days, and day 7 after eight.
  Milestone d3_ = {.days = 4, .sentKey = "VortelWorldMap_IsD3EventSent"};
  Milestone d7_ = {.days = 8, .sentKey = "VortelWorldMap_IsD7EventSent"};
  bool isDisabled_ = false;
};

}  // namespace game
