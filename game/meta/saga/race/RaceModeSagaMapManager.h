#pragma once
#include "game/kits/SingletonMB.h"
#include "game/meta/saga/race/RaceHost.h"

namespace game {
class SagaMapView;

// The race on the map. It goes on while the map is shown; a button at its side offers the next one.
class RaceModeSagaMapManager : public SingletonMB<RaceModeSagaMapManager, RaceHost> {
 public:
  Ref<GameObject> raceButton;
  Ref<SagaMapView> sagaMapView;

  void ShowOn(const Ref<RaceModeRaceProgressUI>& ui);  // the home screen is another one
  void StartSagaMapRaceLoop();
  void StopSagaMapRaceLoop();

 private:
  void OnStart() override;
  void OnDestroyed() override { StopSagaMapRaceLoop(); }
  int CurrentLevel() const override;
  void OnOfferAnswered() override;
  bool TakeRace();  // from the save; false when there is none, or it runs already
  void ShowRace();

  bool mapSessionActive_ = false;
};

}  // namespace game
