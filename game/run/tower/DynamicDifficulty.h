#pragma once
#include <functional>
#include <optional>
#include <string>

#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/difficulty/LevelAssist.h"
#include "game/levels/difficulty/StruggleTracker.h"

namespace game {
struct LevelScriptableObject;
struct VTL_DynamicDifficultyConfig;

// Makes levels easier or harder, depending on the results of the last levels. Never changes a level while it is played.
class DynamicDifficulty {
 public:
  static constexpr auto StateKey = PlayerPrefsKeys::DYNAMIC_DIFFICULTY;
  static constexpr auto ForceAssistKey = "VTL_DynamicDifficulty_ForceAssist";  // set by testers, on the debug screen

  // Returns the level to build: either `level` itself or an edited copy. `levelNumber` counts from 1. If `source` is
  // null, the level stays unchanged.
  static LevelData Apply(LevelData level, const LevelScriptableObject* source, int levelNumber,
                         const LevelDataSettings& settings);
  // Call once for each attempt, at its end. `builtRingIndex` is the index in CurrentLevel() of the ring
  // at which the ball was; -1 if it was at none of these rings.
  static void Record(int levelNumber, bool win, float completion, int builtRingIndex);
  // Call when the player is offered to continue: if the player then closes the game, the level counts as lost. A later
  // `Record` replaces this result.
  static void RecordOpenLoss(int levelNumber, float completion, int builtRingIndex);
  // Removes the result of RecordOpenLoss.
  static void TakeBackOpenLoss();

  // The stored state. The section "progress" of the save mirrors it, so that it follows the player to other devices.
  static StruggleState State();
  static void Save(const StruggleState& state);
  static void ResetState();

  // ---- the steps of `Apply` and `Record` ----
  // Updates the state for the current configuration and saves it.
  static void Prepare(StruggleState& state, const VTL_DynamicDifficultyConfig& config);
  // True if the feature is on for this player.
  static bool IsActive(const StruggleState& state, const VTL_DynamicDifficultyConfig& config);
  // True if `source` is not null, and the level of this run is a LevelType::NORMAL and not endless.
  static bool IsEligible(const LevelScriptableObject* source);
  // Returns the part of AnalyticsValue() that describes `result`; empty if `result` is empty.
  static std::string Targets(const std::optional<LevelAssist::Result>& result);

  // Set by testers: replaces the amount of help that the player has earned, in every adapted level. Null for players.
  inline static std::function<std::optional<int>()> ForcedAssist;

  // The following values belong to the last level that was built.
  static const AssistDecision& Current();
  static const std::optional<LevelAssist::Result>& CurrentResult();  // empty if the level was not changed
  static std::string CurrentLevers();                                // the changes to the level, such as "gap+slice"
  static std::optional<std::string> AnalyticsValue();                // empty if the feature is off for all players
  static const LevelData& CurrentLevel();                            // the level as it was built

  // ---- for callers outside this game ----
  static int Builds();  // number of levels built since the start
  // These two belong to the last level that was built.
  static int CurrentLevelNumber();
  static const LevelScriptableObject* CurrentSource();
};

}  // namespace game
