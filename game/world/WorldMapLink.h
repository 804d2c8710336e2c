#pragma once
#include "game/run/flow/IWorldMap.h"

namespace game {

// Implements IWorldMap for the rest of the game. Add this component to the object of WorldV3Controller.
class WorldMapLink : public IWorldMap {
 public:
  void ShowHome() override;
  bool IsHomeVisible() const override;
  void TakeInForgottenWin() override;
  void LeaveLevel() override;
  void SetMainViewProgress(float percentage) override;
  void ShowWorldMapView() override;
  bool IsWorldMap() const override;

  std::optional<PlayedCountry> CountryOfLevel() const override;
  float GetActualProgress(float percentage) const override;
  void StoreLoss(float percentage) override;
  void LevelWon() override;  // the country grows when the player is at home
  bool IsQuestBeingPlayedNow() const override;
  bool IsQuestCompleted() const override;
  void LeaveQuestIfExpired() override;

 private:
  void OnCreated() override;
};

}  // namespace game
