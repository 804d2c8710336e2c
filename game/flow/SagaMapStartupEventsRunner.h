#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// A greeting that may appear on the map.
class SagaMapStartupEventBase : public Component {
 public:
  virtual bool ShouldTrigger() = 0;  // true if it should run now
  virtual Routine Trigger() = 0;     // runs until the greeting has ended
};

// Runs at most one event whenever the map becomes the active screen: the first that wants to run.
class SagaMapStartupEventsRunner : public Component {
 public:
  std::vector<Ref<SagaMapStartupEventBase>> events;
  // Runs no event when the map itself greets the player, with a chest or the second mode, nor after a long break: see
  // LevelBreak.
  bool greetsOnce = false;
  static bool IsMapGreeting();  // with a chest or the second mode
  // For other home screens. Chooses the event at once, then waits for so many seconds: the player may leave soon.
  Routine RunFirst(float realSeconds = 0);

 protected:
  void OnCreated() override;

 private:
  void OnSagaMapActiveChanged(bool active);
  Ref<SagaMapStartupEventBase> Next();  // the first that wants to run
};

}  // namespace game
