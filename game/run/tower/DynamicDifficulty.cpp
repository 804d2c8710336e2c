#include "game/run/tower/DynamicDifficulty.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/SavedRecord.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/LevelManager.h"

namespace game {

namespace {
struct Build {
  int rings = 0;
  bool isBonus = false;
  AssistDecision decision;
  std::optional<LevelAssist::Result> result;
  std::optional<std::string> analytics;
  int levelNumber = 0;
  const LevelScriptableObject* source = nullptr;
  LevelData level;
};
Build& Last() {
  static Build last;
  return last;
}
int builds = 0;

struct OpenLoss {
  std::string before, after;  // the stored state before and after RecordOpenLoss
};
OfPlayer<OpenLoss> openLoss;

bool IsOrdinaryRun() {
  return LevelManager::Instance() && LevelManager::CurrentType() == LevelType::NORMAL && !EndlessGenerator::IsActive();
}

// Empty if the results of this player or of this run do not count.
std::optional<StruggleState> StateToRecordIn() {
  const auto& config = Config<VTL_DynamicDifficultyConfig>();
  if (!config.isEnabled || !IsOrdinaryRun()) return {};
  StruggleState state = DynamicDifficulty::State();
  DynamicDifficulty::Prepare(state, config);
  return DynamicDifficulty::IsActive(state, config) ? std::optional(state) : std::nullopt;
}

std::string Describe(const Build& build, const StruggleState& state, bool isActive) {
  const AssistDecision& decision = build.decision;
  return Format(R"({{"seg":{},"on":{},"a":{},"t":{},"p":{},"f":{},"lv":{},"bn":{}{}}})", JsonOf(state.segment),
                isActive ? 1 : 0, decision.assist, decision.trend, decision.pity, decision.fails,
                JsonOf(DynamicDifficulty::CurrentLevers()), build.isBonus ? 1 : 0,
                DynamicDifficulty::Targets(build.result));
}
}  // namespace

int DynamicDifficulty::Builds() { return builds; }
const AssistDecision& DynamicDifficulty::Current() { return Last().decision; }
const std::optional<LevelAssist::Result>& DynamicDifficulty::CurrentResult() { return Last().result; }
std::optional<std::string> DynamicDifficulty::AnalyticsValue() { return Last().analytics; }

int DynamicDifficulty::CurrentLevelNumber() { return Last().levelNumber; }
const LevelScriptableObject* DynamicDifficulty::CurrentSource() { return Last().source; }
const LevelData& DynamicDifficulty::CurrentLevel() { return Last().level; }
std::string DynamicDifficulty::CurrentLevers() {
  std::string levers;
  if (!Last().result) return levers;
  for (const std::string& lever : Last().result->levers) levers += (levers.empty() ? "" : "+") + lever;
  return levers;
}

std::string DynamicDifficulty::Targets(const std::optional<LevelAssist::Result>& result) {
  if (!result) return "";
  return Format(R"(,"fb":{:.3f},"ft":{:.3f},"fr":{:.3f},"no":{},"ns":{},"nf":{},"ne":{},"ng":{},"md":{})",
                result->baseFail, result->target, result->reachedFail, result->obstacles, result->spikes, result->fever,
                result->edgeSpikes, result->gaps, result->balanced ? 1 : 0);
}

StruggleState DynamicDifficulty::State() {
  StruggleState state;
  SavedRecord::Read(StateKey, state);
  constexpr int most = 1000;  // damaged numbers may be so large that their sum is negative
  state.trendAssist = std::clamp(state.trendAssist, -most, most);
  state.failsOnLevel = std::clamp(state.failsOnLevel, 0, most);
  return state;
}

void DynamicDifficulty::Save(const StruggleState& state) { SavedRecord::Write(StateKey, state); }
void DynamicDifficulty::ResetState() { Preferences::Delete(StateKey); }

void DynamicDifficulty::Prepare(StruggleState& state, const VTL_DynamicDifficultyConfig& config) {
  if (state.segment.empty())
    state.segment = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) != 0 ? "existing" : "new";
  const std::string hash = StruggleTracker::Hash(config);
  if (state.configHash != hash) StruggleTracker::ResetLoop(state, hash);
  Save(state);
}

bool DynamicDifficulty::IsActive(const StruggleState& state, const VTL_DynamicDifficultyConfig& config) {
  return config.isEnabled && (!config.newUsersOnly || state.segment == "new");
}

bool DynamicDifficulty::IsEligible(const LevelScriptableObject* source) { return source && IsOrdinaryRun(); }

LevelData DynamicDifficulty::Apply(LevelData level, const LevelScriptableObject* source, int levelNumber,
                                   const LevelDataSettings& settings) {
  ++builds;
  *openLoss = {};  // a loss that is still open becomes final: the player did not continue
  Build& build = Last();
  build = {};
  build.levelNumber = levelNumber;
  build.source = source;
  build.rings = static_cast<int>(level.rings.size());
  build.isBonus = source && source->isBonus;
  build.level = std::move(level);
  const auto& config = Config<VTL_DynamicDifficultyConfig>();
  if (!config.isEnabled) return build.level;

  StruggleState state = State();
  Prepare(state, config);
  const bool isActive = IsActive(state, config);
  if (isActive && IsEligible(source)) {
    build.decision = StruggleTracker::Decide(state, levelNumber, config);
    if (ForcedAssist) build.decision.assist = ForcedAssist().value_or(build.decision.assist);
  }
  if (build.decision.assist != 0) {
    build.result = LevelAssist::Apply(build.level, build.decision, config, settings, build.isBonus);
    build.level = build.result->level;
    LogInfo("Level {}: {}, step {}: an estimated {:.0f} % of players fail, instead of {:.0f} % ({})", levelNumber,
            build.decision.assist > 0 ? "eased" : "made harder", std::abs(build.decision.assist),
            100 * build.result->reachedFail, 100 * build.result->baseFail, CurrentLevers());
  }
  build.analytics = Describe(build, state, isActive);
  return build.level;
}

void DynamicDifficulty::TakeBackOpenLoss() {
  const OpenLoss open = std::exchange(*openLoss, {});
  const bool isOfThisPlayer = !open.after.empty() && Preferences::GetText(StateKey) == open.after;
  if (isOfThisPlayer) Preferences::Set(StateKey, open.before);
}

void DynamicDifficulty::RecordOpenLoss(int levelNumber, float completion, int builtRingIndex) {
  TakeBackOpenLoss();  // the player is offered to continue once more
  const std::optional<StruggleState> before = StateToRecordIn();
  if (!before) return;
  Record(levelNumber, false, completion, builtRingIndex);
  *openLoss = {.before = ToJson(*before), .after = Preferences::GetText(StateKey)};
}

void DynamicDifficulty::Record(int levelNumber, bool win, float completion, int builtRingIndex) {
  TakeBackOpenLoss();
  std::optional<StruggleState> state = StateToRecordIn();
  if (!state) return;
  const int rings = Last().rings;
  const int deathRing = builtRingIndex >= 0 && rings > 0 ? builtRingIndex % rings : builtRingIndex;
  StruggleTracker::Record(*state, levelNumber, win, completion, deathRing, Config<VTL_DynamicDifficultyConfig>());
  Save(*state);
}

}  // namespace game
