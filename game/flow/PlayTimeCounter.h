#pragma once
#include <string>

#include "base/Time.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Adds up the time of play in the first days after the installation, and reports who has played long. Lives as long as
// the program.
class PlayTimeCounter : public SingletonMB<PlayTimeCounter> {
 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnQuit() override { StorePlayTime(); }
  void OnDestroyed() override { StorePlayTime(); }

 private:
  struct Milestone {
    float seconds;  // of play
    int days;       // after the installation in which it counts
    const char *eventKey, *adjustKey, *sentKey;
  };
  static const Milestone d3, d7;

  void ReadInstallTime();
  void TryMilestone(const Milestone& milestone, bool& sent);
  std::string UserDay() const;
  void StorePlayTime() const;

  Date installTime_;
  float playTime_ = 0;  // seconds
  bool isD3EventSent_ = false, isD7EventSent_ = false;
  bool isDisabled_ = false;
};

}  // namespace game
