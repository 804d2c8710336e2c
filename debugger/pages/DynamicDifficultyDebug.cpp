#include "debugger/pages/DynamicDifficultyDebug.h"

#include <map>
#include <optional>
#include <sstream>

#include "base/Log.h"
#include "debugger/CheatsManager.h"
#include "debugger/Screen.h"
#include "debugger/TuningOverrides.h"
#include "debugger/pages/DynamicDifficultyOverrides.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/run/tower/DynamicDifficulty.h"

namespace debugger {

namespace {
constexpr const char* ForceAssistKey = DynamicDifficulty::ForceAssistKey;
using Overrides = DynamicDifficultyOverrides;
constexpr const char* noValue = "[DynamicDifficulty] '{}' is not a valid value for {}";

std::optional<int> ForcedAssist() {
  if (!Preferences::Has(ForceAssistKey)) return {};
  return Preferences::GetInt(ForceAssistKey);
}

// ---- texts ----

std::string Difficulty(int tier) {
  static const std::map<int, std::string> names = {{1, "+1 Easy"},    {2, "+2 Easier"}, {3, "+3 Easiest"},
                                                   {0, "0 Normal"},   {-1, "-1 Hard"},  {-2, "-2 Harder"},
                                                   {-3, "-3 Hardest"}};
  if (const auto known = names.find(tier); known != names.end()) return known->second;
  return tier > 0 ? Format("+{} Easier", tier) : Format("{} Harder", tier);
}

std::string Signed(int number) { return number > 0 ? Format("+{}", number) : Format("{}", number); }
std::string OnOff(bool on) { return on ? "on" : "off"; }
std::string Percent(float share) { return Format("{:.0f} %", share * 100); }

std::string Changes(const std::vector<std::string>& levers) {
  static const std::map<std::string, std::string> names = {{"obstacles", "obstacles changed"},
                                                           {"edge", "red beside gaps changed"},
                                                           {"gap", "gaps resized"},
                                                           {"spikes", "red changed"},
                                                           {"fever", "fever drop"}};
  std::string text;
  for (const std::string& lever : levers) {
    const auto known = names.find(lever);
    text += (text.empty() ? ": " : ", ") + (known == names.end() ? lever : known->second);
  }
  return text;
}

std::string Switches() {
  return OnOff(Config<VTL_DataDrivenLevelsConfig>().isEnabled) + " / " +
         OnOff(Config<VTL_DynamicDifficultyConfig>().isEnabled);
}
std::string LastLevel() {
  const AssistDecision& last = DynamicDifficulty::Current();
  const auto& result = DynamicDifficulty::CurrentResult();
  return Format("{} (fails here {}, recent results {}){}", Difficulty(last.assist), last.fails, Signed(last.trend),
                result ? Changes(result->levers) : "");
}
std::string FailRates() {
  const auto& result = DynamicDifficulty::CurrentResult();
  if (!result) return "no change";
  return Percent(result->baseFail) + " → " + Percent(result->target) + " → " + Percent(result->reachedFail);
}
std::string History() {
  const StruggleState state = DynamicDifficulty::State();
  const std::string player = state.segment == "new"        ? "new player"
                             : state.segment == "existing" ? "returning player"
                                                           : "not decided yet";
  return Format("{}, recent results {}, level {}, fails there {}", player, Signed(state.trendAssist), state.level,
                state.failsOnLevel);
}
std::string Results() {
  std::string text;
  for (const int outcome : DynamicDifficulty::State().history) {
    text += (text.empty() ? "" : " ") + std::string(outcome > 0 ? "win" : outcome < 0 ? "fail" : "close");
  }
  return text.empty() ? "none yet" : text;
}

// ---- changes ----

void ForceOption(Screen& screen, const std::string& label, std::optional<int> tier) {
  const auto choose = [tier](bool chosen) {
    if (!chosen) return;
    tier ? Preferences::Set(ForceAssistKey, *tier) : Preferences::Delete(ForceAssistKey);
    Preferences::Save();
  };
  screen.RadioButton(label, choose).SetValueWithoutCallingCallback(tier == ForcedAssist());
}

// Null as `field` makes the line a heading.
struct Setting {
  const char *field, *label;
};
void AddSettings(Screen& screen, std::initializer_list<Setting> settings) {
  for (const auto& [field, label] : settings) {
    if (field) {
      TuningOverrides::AddField(screen, Overrides::Difficulty, field, label, noValue);
    } else {
      screen.Label(label);
    }
  }
}
}  // namespace

void DynamicDifficultyDebug::Hook() { DynamicDifficulty::ForcedAssist = ForcedAssist; }

void DynamicDifficultyDebug::SetupScreen(Screen& screen) {
  screen.OpenFoldout("How to use", false);
  for (
      const char* line : {
          "Levels adapt to the player: easier after fails, and harder after long winning runs if that's allowed below.",
          "1. Turn on 'Levels from data' and 'Dynamic difficulty'.",
          "2. Play a normal level. Fail it, retry, and 'Last level built' shows the help it got.",
          "3. To see one difficulty straight away, pick it under 'Try a difficulty', then tap 'Restart level'.",
          "Each difficulty aims the level's predicted fail rate at a target: +1 to +3 lower it, -1 to -3 raise it.",
          "Easier: fewer moving / in-out / wall obstacles, then less red, then a free fever drop if still short.",
          "Harder: more red, then more moving / in-out / wall obstacles. Level length never changes.",
          "Bonus levels are never made easier, only harder by a few fail-rate points. Every change shows from the next "
          "level you play.",
          "'Forget player history' clears past wins and fails. 'Undo my changes' goes back to the real settings.",
      }) {
    screen.Label(line);
  }
  screen.CloseFoldout();
  screen.Separator(10);

  screen.Label("Levels from data / Dynamic difficulty", Switches);
  screen.Label("Last level built", LastLevel);
  screen.Label("Level difficulty score (0-1, hardest real level 0.38)", "not built yet");
  screen.Label("Predicted fail: normal → target → reached", FailRates);
  screen.Label("Trying a difficulty", [] { return ForcedAssist() ? Difficulty(*ForcedAssist()) : "off"; });
  screen.Label("Player history", History);
  screen.Label("Recent results", Results);
  screen.Label("My changed settings", [] { return Format("{}", Overrides::Count()); });
  screen.Button("Refresh", [&screen] { screen.RefreshWidgets(); });
  screen.Separator(10);

  TuningOverrides::AddField(screen, Overrides::Data, "isEnabled", "Levels from data (needed)", noValue);
  TuningOverrides::AddField(screen, Overrides::Difficulty, "isEnabled", "Dynamic difficulty", noValue);
  screen.OpenFoldout("Try a difficulty (test builds only)", true);
  screen.CreateRadioGroup();
  ForceOption(screen, "Off (use the real logic)", {});
  for (int tier = -3; tier <= 3; ++tier) ForceOption(screen, Difficulty(tier), tier);
  screen.CloseRadioGroup();
  screen.CloseFoldout();
  screen.Button("Restart level", CheatsManager::Reload);
  screen.Button("Forget player history", DynamicDifficulty::ResetState);
  screen.Separator(10);

  screen.Label("Results: win = +1, fail = -1, close fail = 0; streaks use their average.");
  AddSettings(screen, {{"newUsersOnly", "Only for new players"},
                       {"adaptive", "React to the player (off = fixed help only)"},
                       {"maxAssist", "Most help (0-3)"},
                       {"maxChallenge", "Most extra difficulty (0 = never harder)"},
                       {"pityFailsEarly", "Fails before help, early levels"},
                       {"pityFailsLate", "Fails before help, later levels"},
                       {"raiseTrend", "Losing streak: more help at or below (-1 = all fails)"},
                       {"lowerTrend", "Winning streak: less help at or above (1 = all wins)"}});
  screen.Label("Changes show from the next level. Changing streak settings also clears player history.");
  screen.Button("Undo my changes (use the real settings)", [&screen] {
    Overrides::ResetToRemote();
    screen.RefreshWidgets();
  });

  screen.OpenFoldout("Advanced settings", false);
  AddSettings(screen, {{"fromLevel", "First level it can change"},
                       {"toLevel", "Last level it can change"},
                       {"earlyLevelsTo", "Early levels end at level"},
                       {"historyLength", "Recent results remembered"},
                       {"gracePeriod", "Results needed before streaks count"},
                       {"nearMissProgress", "Close fail: died past this part of the tower (0-1)"},
                       {nullptr, "Fixed help (same for everyone)"},
                       {"staticAssist", "Fixed help (0 = off, up to 3)"},
                       {"staticFromLevel", "Fixed help from level"},
                       {"staticToLevel", "Fixed help until level"},
                       {nullptr, "How levels get easier: share of the predicted fail rate removed (0.5 = half)"},
                       {"easyTarget1", "+1 Easy"},
                       {"easyTarget2", "+2 Easier"},
                       {"easyTarget3", "+3 Easiest"},
                       {"feverRings", "Fever drop if still short: rings lined up (0 = off)"},
                       {"feverWindowAt", "Fever drop: where (0 = top, 1 = bottom)"},
                       {"easyOrder", "Easier lever order (obstacles,edgeSpikes,gap,spikes,fever)"},
                       {"mode", "Mode (priority = each lever in turn, balanced = best step each time)"},
                       {"deathRingBonus", "Balanced: weight near the last death (1.5)"},
                       {nullptr, "How levels get harder: share of the predicted fail rate added (0.5 = half more)"},
                       {"hardTarget1", "-1 Hard"},
                       {"hardTarget2", "-2 Harder"},
                       {"hardTarget3", "-3 Hardest"},
                       {nullptr, "Harder, normal levels: at least this many fail-rate points more (0.05 = +5 points)"},
                       {"hardPoints1", "-1 Hard, at least"},
                       {"hardPoints2", "-2 Harder, at least"},
                       {"hardPoints3", "-3 Hardest, at least"},
                       {"hardOrder", "Harder lever order (spikes,edgeSpikes,gap,obstacles)"},
                       {nullptr, "Bonus levels: never easier; harder adds fail-rate points (0.03 = +3 points)"},
                       {"bonusHardPoints1", "Bonus -1 Hard"},
                       {"bonusHardPoints2", "Bonus -2 Harder"},
                       {"bonusHardPoints3", "Bonus -3 Hardest"},
                       {"bonusHardOrder", "Bonus harder lever order (gap,spikes,edgeSpikes,obstacles)"},
                       {"challengeFromLevel", "Harder levels only from level"},
                       {"challengeMaxScore", "Hardest allowed (0.38 = hardest real level)"}});
  screen.CloseFoldout();
}

}  // namespace debugger
