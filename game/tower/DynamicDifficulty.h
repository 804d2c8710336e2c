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

// Makes levels easier or harder by how the last ones went. Nothing changes a level while it is played.
class DynamicDifficulty {
 public:
  static constexpr auto StateKey = PlayerPrefsKeys::DYNAMIC_DIFFICULTY;
  static constexpr auto ForceAssistKey = "VTL_DynamicDifficulty_ForceAssist";  // of testers, on the debug screen

  // The level to build in place of this one: the same, or an edited copy. The level number counts from 1. A level
  // without a source stays as it is.
  static LevelData Apply(LevelData level, const LevelScriptableObject* source, int levelNumber,
                         const LevelDataSettings& settings);
  // Once for each attempt, at its end. The ring index is that of the ring as it was built, or -1.
  static void Record(int levelNumber, bool win, float completion, int builtRingIndex);
  // While the player is asked whether he goes on: who closes the game then has lost. Counts no more when he does go on,
  // and `Record` takes its place.
  static void RecordOpenLoss(int levelNumber, float completion, int builtRingIndex);
  static void TakeBackOpenLoss();

  // What is remembered. The preferences have it, so that a restored game goes on with its own.
  static StruggleState State();
  static void Save(const StruggleState& state);
  static void ResetState();

  // The steps of `Apply` and `Record`.
  static void Prepare(StruggleState& state, const VTL_DynamicDifficultyConfig& config);  // for how it is now; saves it
  static bool IsActive(const StruggleState& state, const VTL_DynamicDifficultyConfig& config);  // for this player
  static bool IsEligible(const LevelScriptableObject* source);  // an ordinary level, which is being built or played
  static std::string Targets(const std::optional<LevelAssist::Result>& result);  // for the analytics; may be empty

  // For a tester: the steps of every adapted level, in place of those that the player has earned. Null for players.
  inline static std::function<std::optional<int>()> ForcedAssist;

  static int Builds();  // how many levels have been made, since the start

  // Of the last level that was built.
  static const AssistDecision& Current();
  static const std::optional<LevelAssist::Result>& CurrentResult();  // none when the level stayed as it was
  static std::string CurrentLevers();                                // what has changed it: "gap+slice"
  static std::optional<std::string> AnalyticsValue();                // none while the feature is off
  static int CurrentLevelNumber();
  static const LevelScriptableObject* CurrentSource();
  static const LevelData& CurrentLevel();  // as it was built
};

}  // namespace game
