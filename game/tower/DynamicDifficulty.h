#pragma once
#include <functional>
#include <optional>
#include <string>

#include "game/kits/PlayerPrefsKeys.h"
#include "game/levels/LevelAssist.h"
#include "game/levels/StruggleTracker.h"

namespace game {
struct LevelScriptableObject;
struct VTL_DynamicDifficultyConfig;

// Makes levels easier or harder, depending on the results of the last ones. Never changes a level while it is played.
class DynamicDifficulty {
 public:
  static constexpr auto StateKey = PlayerPrefsKeys::DYNAMIC_DIFFICULTY;
  static constexpr auto ForceAssistKey = "VTL_DynamicDifficulty_ForceAssist";  // set by testers, on the debug screen

  // Returns the level to build: the same level, or an edited copy. The level number counts from 1. A level without a
  // source stays unchanged.
  static LevelData Apply(LevelData level, const LevelScriptableObject* source, int levelNumber,
                         const LevelDataSettings& settings);
  // Call once for each attempt, at its end. The ring index is that of the ring as it was built, or -1.
  static void Record(int levelNumber, bool win, float completion, int builtRingIndex);
  // Call when the player is offered to go on: if the player closes the game then, the level counts as lost. `Record`
  // replaces this result.
  static void RecordOpenLoss(int levelNumber, float completion, int builtRingIndex);
  static void TakeBackOpenLoss();

  // The stored state. It is in the preferences, so that a restored game keeps its own.
  static StruggleState State();
  static void Save(const StruggleState& state);
  static void ResetState();

  // The steps of `Apply` and `Record`.
  // for the current configuration; saves the state
  static void Prepare(StruggleState& state, const VTL_DynamicDifficultyConfig& config);
  static bool IsActive(const StruggleState& state, const VTL_DynamicDifficultyConfig& config);  // for this player
  // true for an ordinary level that is being built or played
  static bool IsEligible(const LevelScriptableObject* source);
  static std::string Targets(const std::optional<LevelAssist::Result>& result);  // for the analytics; may be empty

  // For testers: replaces the steps that the player has earned, in every adapted level. Null for players.
  inline static std::function<std::optional<int>()> ForcedAssist;

  // Of the last level that was built.
  static const AssistDecision& Current();
  static const std::optional<LevelAssist::Result>& CurrentResult();  // empty if the level was not changed
  static std::string CurrentLevers();                                // the changes to it: "gap+slice"
  static std::optional<std::string> AnalyticsValue();                // empty while the feature is off
  static const LevelData& CurrentLevel();  // as it was built

  // ---- for callers outside this game ----
  static int Builds();  // number of levels built since the start
  // Of the last level that was built.
  static int CurrentLevelNumber();
  static const LevelScriptableObject* CurrentSource();
};

}  // namespace game
