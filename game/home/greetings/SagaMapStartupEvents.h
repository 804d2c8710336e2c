#pragma once
#include "game/home/greetings/SagaMapStartupEventsRunner.h"
#include "game/parts/popups/GamePopupRequests.h"

namespace game {

// Greets the player with a popup. It opens after other popups are closed.
class PopupSagaMapStartupEvent : public SagaMapStartupEventBase {
 public:
  Routine Trigger() override;

 protected:
  virtual const char* PopupId() const = 0;
  virtual void OnSeen() {}  // called when the popup is visible

 private:
  void OnOpened(PopupHandle&) { OnSeen(); }
};

// Asks for the player's opinion: once after some levels, and once more in a later session.
class ShowSurveyPopupSagaMapStartupEvent : public PopupSagaMapStartupEvent {
 public:
  bool ShouldTrigger() override;

 private:
  const char* PopupId() const override { return GamePopupRequests::Survey; }
  void OnSeen() override;
};

// Advertises our other games, as often as ArcadeCrossPromoConfig allows.
class ShowArcadeCrossPromoSagaMapStartupEvent : public PopupSagaMapStartupEvent {
 public:
  // Keys of preferences: the session and the time at which the player has last seen the advert.
  static constexpr const char *SessionKey = "ArcadeCrossPromo.LastSession", *TimeKey = "ArcadeCrossPromo.LastTime";

  bool ShouldTrigger() override;

 private:
  const char* PopupId() const override { return GamePopupRequests::ArcadeCrossPromo; }
  void OnSeen() override;
};

// Opens the word hunt of the season, unless the player has already seen it.
class ShowSeasonalWordHuntSagaMapStartupEvent : public PopupSagaMapStartupEvent {
 public:
  bool ShouldTrigger() override;

 private:
  const char* PopupId() const override { return GamePopupRequests::SeasonalWordHunt; }
};

}  // namespace game
