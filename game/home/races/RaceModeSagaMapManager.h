#pragma once
#include "game/common/helpers/SingletonMB.h"
#include "game/home/races/RaceHost.h"

namespace game {
class SagaMapView;

// The race on the map, which runs while the map is shown. A button offers the next one. If the race runs out of time,
// the player gets the consolation here.
class RaceModeSagaMapManager : public SingletonMB<RaceModeSagaMapManager, RaceHost> {
 public:
  Ref<GameObject> raceButton;
  Ref<SagaMapView> sagaMapView;

  void ShowOn(const Ref<RaceModeRaceProgressUI>& ui);  // from now on, shows the race on this bar of another home screen
  void StartSagaMapRaceLoop();
  void StopSagaMapRaceLoop();

 private:
  void OnStart() override;
  void OnDestroyed() override { StopSagaMapRaceLoop(); }
  int CurrentLevel() const override;
  void OnRaceChanged() override;
  void OnOfferClosed() override;
  bool TakeRace();  // loads the stored race; false if there is none, or it runs already
  void ShowRace();
  void WatchTime();  // call when a race begins or continues
  Routine TellWhenTimeIsOver();
  void GiveUpOldRace();

  bool mapSessionActive_ = false;
  RoutineHandle watch_;
};

}  // namespace game
