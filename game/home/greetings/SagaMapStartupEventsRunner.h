#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// A greeting that may appear on the map.
class SagaMapStartupEventBase : public Component {
 public:
  virtual bool ShouldTrigger() = 0;  // true if it should run now
  virtual Routine Trigger() = 0;     // runs until the greeting has ended
};

// Runs at most one event each time the map becomes the active screen: the first whose ShouldTrigger is true.
// The event waits for a later visit if the player has seen other screens (see LevelBreak).
class SagaMapStartupEventsRunner : public Component {
 public:
  std::vector<Ref<SagaMapStartupEventBase>> events;
  // Call it from home screens other than the map. Chooses the event at once, but starts it after `realSeconds`, since
  // the player may leave soon. Waits as long if there is no event: the caller's next screen must leave that time, too.
  Routine RunFirst(float realSeconds = 0);

 protected:
  void OnCreated() override;

 private:
  void OnSagaMapActiveChanged(bool active);
  Ref<SagaMapStartupEventBase> Next();  // the first event whose ShouldTrigger is true
};

}  // namespace game
