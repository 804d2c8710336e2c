#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "base/Event.h"
#include "base/Record.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {
class BoosterMobView;
enum class GamePhase;
enum class MissionRewardType;

// The boosters that missions bring. Before the first ring of an ordinary level the player may use one of them.
class BoostersManager : public KnownFromStart<BoostersManager>, public SurvivesLevelChange {
 public:
  enum class BoosterType { None = 0, Shield = 1, Fever = 2, MidasHand = 3 };
  static constexpr BoosterType AllTypes[] = {BoosterType::Shield, BoosterType::Fever, BoosterType::MidasHand};
  static BoosterType BoosterFor(MissionRewardType reward);
  static const char* PictureOf(BoosterType type);
  static Color ColorOf(BoosterType type);                            // of what stands behind its picture
  static std::string WhatItDoes(BoosterType type);                   // in a few words
  static constexpr const char* BOOSTER_REWARDED_TYPE = "RVBooster";  // the placement of the video that fills one

  // While the popup with the choice is there. A scene without that popup may place it itself.
  Ref<BoosterMobView> boostersMobView;
  bool boosterPopupOpen = false;
  float closeBoosterPopupOnMovementMargin = 50;  // degrees: who turns further has declined
  bool offersEmptyOnes = true;  // the choice comes also for who has none, and tells him where to win them
  Event<> BoostersQuantityChanged;
  Event<BoosterType> BoosterButtonClicked;  // an empty one, which no video fills

  // ---- the stock; each change is stored at once ----
  int GetBoosterQuantity(BoosterType type) const;
  bool HasBooster(BoosterType type) const { return GetBoosterQuantity(type) > 0; }
  void AddBoosterQuantity(BoosterType type, int quantity);
  void MultiplyBoosterQuantity(BoosterType type, int factor);
  void RemoveBoosterQuantity(BoosterType type, int quantity);
  static int GetRvCount();   // how often a video has filled one
  static void SetRvCount();  // once more

  // ---- the choice ----
  void SelectBooster(BoosterType type);  // uses one, or fills an empty stock for a video
  void SelectBooster(int number);        // the same for buttons that only have the number of its type
  void DoBooster(BoosterType type, const std::function<void()>& onBoosterUsed = {});  // nothing when there is none
  void OnRVWatched(bool successful);  // the video that fills the one that was selected last
  void CloseBoosterMobView();
  static void BlockInputs(bool state);                                // of ball and tower
  const std::string& GetPowerUpUsed() const { return powerUpUsed_; }  // in this level; empty when none was

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Boosters; }
  void SuspendForLevelTransition() override { CloseBoosterMobView(); }
  void PrepareForNewLevel() override;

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
