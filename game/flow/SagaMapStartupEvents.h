#pragma once
#include "game/flow/SagaMapStartupEventsRunner.h"

namespace game {
class PopupHandle;

// Asks the player's opinion: once after some levels, and once more in a later session.
class ShowSurveyPopupSagaMapStartupEvent : public SagaMapStartupEventBase {
 public:
  bool ShouldTrigger() override;
  Routine Trigger() override;

 private:
  void MarkShown(PopupHandle& popup);
};

// Shows other games of ours, as often as ArcadeCrossPromoConfig wants.
class ShowArcadeCrossPromoSagaMapStartupEvent : public SagaMapStartupEventBase {
 public:
  bool ShouldTrigger() override;
  Routine Trigger() override;
};

// Announces the word hunt of the season.
class ShowSeasonalWordHuntSagaMapStartupEvent : public SagaMapStartupEventBase {
 public:
  bool ShouldTrigger() override;
  Routine Trigger() override;
};

}  // namespace game
