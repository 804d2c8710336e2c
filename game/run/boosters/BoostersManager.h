#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "base/Event.h"
#include "base/Record.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
class BoosterMobView;
enum class GamePhase;
enum class MissionRewardType;

// The boosters that missions give. The player may use one of them before the first ring of each level that is not a
// mission level.
class BoostersManager : public KnownFromStart<BoostersManager>, public SurvivesLevelChange {
 public:
  enum class BoosterType { None = 0, Shield = 1, Fever = 2, MidasHand = 3 };
  static constexpr BoosterType AllTypes[] = {BoosterType::Shield, BoosterType::Fever, BoosterType::MidasHand};
  static BoosterType BoosterFor(MissionRewardType reward);
  static const char* PictureOf(BoosterType type);
  static Color ColorOf(BoosterType type);                            // colour behind its picture
  static std::string WhatItDoes(BoosterType type);                   // a short description
  static constexpr const char* BOOSTER_REWARDED_TYPE = "RVBooster";  // placement of the video that gives a booster

  // Null unless the popup with the choice is open. Set it only in scenes without that popup.
  Ref<BoosterMobView> boostersMobView;
  bool boosterPopupOpen = false;
  float closeBoosterPopupOnMovementMargin = 50;  // degrees; turning the view further closes the choice
  bool offersEmptyOnes = true;  // offers the choice even to a player without boosters, and shows where to win them
  Event<> BoostersQuantityChanged;
  // Raised when the player taps a booster that is used up and that no video gives.
  Event<BoosterType> BoosterButtonClicked;

  // ---- the stock; each change is stored at once ----
  int GetBoosterQuantity(BoosterType type) const;
  bool HasBooster(BoosterType type) const { return GetBoosterQuantity(type) > 0; }
  void AddBoosterQuantity(BoosterType type, int quantity);
  void RemoveBoosterQuantity(BoosterType type, int quantity);
  static int GetRvCount();   // number of videos watched for boosters
  static void SetRvCount();  // adds one to that number

  // ---- the choice ----
  void SelectBooster(BoosterType type);  // uses the booster; if none is left, plays a video that adds it to the stock
  void SelectBooster(int number);        // the same, for buttons that store the type as a number
  void DoBooster(BoosterType type, const std::function<void()>& onBoosterUsed = {});  // does nothing if none is left
  // Call when the booster has brought coins: it then does not come back if the phone ends the game during the run.
  void NotePaid(BoosterType type);
  void OnRVWatched(bool successful);  // call with the result of the video; gives the booster selected last
  void CloseBoosterMobView();
  static void BlockInputs(bool state);  // blocks input for ball and tower
  // Returns the booster used in this level, or an empty text.
  const std::string& GetPowerUpUsed() const { return powerUpUsed_; }

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Boosters; }
  void SuspendForLevelTransition() override { CloseBoosterMobView(); }
  void PrepareForNewLevel() override;

  // ---- for callers outside this game ----
  void MultiplyBoosterQuantity(BoosterType type, int factor);

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnPhaseChanged(GamePhase previous, GamePhase phase);
  void ShowChoice();
  void ChoiceClosed();
  void SetQuantity(BoosterType type, std::int64_t quantity);
  void FillForVideo(BoosterType type);
  void UncompleteMissions();

  std::string powerUpUsed_;
  BoosterType lastUsed_ = BoosterType::None;
};
const base::EnumNames& NamesOf(BoostersManager::BoosterType);

}  // namespace game
