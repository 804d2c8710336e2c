#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Something that may greet the player on the map.
class SagaMapStartupEventBase : public Component {
 public:
  virtual bool ShouldTrigger() = 0;  // now
  virtual Routine Trigger() = 0;     // to its end
};

// Lets one of the events run, the first one that wants to, whenever the map becomes the active screen.
class SagaMapStartupEventsRunner : public Component {
 public:
  std::vector<Ref<SagaMapStartupEventBase>> events;
  bool greetsOnce = false;      // no event runs when the map itself greets the player, with a chest or the second mode
  static bool IsMapGreeting();  // with a chest or the second mode
  // For other home screens. It is chosen at once, and waits so many seconds: the player may only pass by.
  Routine RunFirst(float realSeconds = 0);

 protected:
  void OnCreated() override;

 private:
  void OnSagaMapActiveChanged(bool active);
  Ref<SagaMapStartupEventBase> Next();  // the first that wants to run
};

}  // namespace game
