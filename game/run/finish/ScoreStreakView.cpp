#include "game/run/finish/ScoreStreakView.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "base/Letters.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/run/finish/ScoreBankFeedback.h"
#include "game/run/finish/ScoreStreak.h"
#include "game/run/hud/GameplayProgressBar.h"

namespace game {
namespace {

Color OfHue(double turns, float saturation, float brightness) {
  const auto part = [&](double offset) {
    const double place = (turns + offset - std::floor(turns + offset)) * 6;
    const auto strength = static_cast<float>(std::clamp(std::abs(place - 3) - 1, 0.0, 1.0));
    return brightness * (1 - saturation * (1 - strength));
  };
  return {part(0), part(2 / 3.0), part(1 / 3.0), 1};
}

// Parses an HTML colour: "#FA0" or "#FFAA00", each also with an alpha value, or one of these names.
std::optional<Color> ParseColor(std::string_view text) {
  static constexpr std::pair<std::string_view, std::string_view> names[] = {
      {"aqua", "00FFFF"},      {"black", "000000"},   {"blue", "0000FF"},    {"brown", "A52A2A"},  {"cyan", "00FFFF"},
      {"darkblue", "00008B"},  {"fuchsia", "FF00FF"}, {"gray", "808080"},    {"green", "008000"},  {"grey", "808080"},
      {"lightblue", "ADD8E6"}, {"lime", "00FF00"},    {"magenta", "FF00FF"}, {"maroon", "800000"}, {"navy", "000080"},
      {"olive", "808000"},     {"orange", "FFA500"},  {"purple", "800080"},  {"red", "FF0000"},    {"silver", "C0C0C0"},
      {"teal", "008080"},      {"white", "FFFFFF"},   {"yellow", "FFFF00"}};
  for (const auto& [name, digits] : names) {
    if (base::IsSameInAnyCase(text, name)) return Color::Hex(digits);
  }
  if (!text.starts_with('#')) return {};
  std::string digits(text.substr(1));
  if (digits.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos) return {};
  if (digits.size() == 3 || digits.size() == 4) {
    std::string twice;
    for (const char digit : digits) twice.append(2, digit);
    digits = twice;
  }
  if (digits.size() != 6 && digits.size() != 8) return {};
  return Color::Hex(digits);
}

}  // namespace

void ScoreStreakView::OnCreated() {
  if (!ScoreStreak::Enabled()) return Object().SetActive(false);
  if (streakRoot) streakHome_ = streakRoot->Position();
  if (streakLabel) labelDefaultColor_ = streakLabel->Color();
  BuildTiers();
}

void ScoreStreakView::BuildTiers() {
  const VTL_ScoreStreak& config = Config<VTL_ScoreStreak>();
  const std::size_t count = std::min(config.tierPlatforms.size(), config.tierColors.size());
  for (std::size_t i = 0; i < count; ++i) {
    const std::string text = std::string(base::Trim(config.tierColors[i]));
    Tier& tier = tiers_.emplace_back();
    tier.minCount = config.tierPlatforms[i];
    tier.rainbow = base::IsSameInAnyCase(text, RainbowColor);
    const std::optional<Color> color = ParseColor(text);
    tier.color = color.value_or(labelDefaultColor_);
    if (!tier.rainbow && !color) {
      LogWarning("VTL_ScoreStreak: tier colour '{}' is not #RRGGBB or rainbow.", text);
    }
    if (!tierScales.empty()) tier.scale = tierScales[std::min(i, tierScales.size() - 1)];
  }
}

int ScoreStreakView::TierFor(int count) const {
  int found = -1;
  for (std::size_t i = 0; i < tiers_.size(); ++i) {
    if (tiers_[i].minCount <= count) found = static_cast<int>(i);
  }
  return found;
}

void ScoreStreakView::OnEnabled() {
  ScoreStreak::Grew.Add(this, &ScoreStreakView::OnGrew);
  ScoreStreak::Banked.Add(this, &ScoreStreakView::OnBanked);
  ScoreStreak::Dropped.Add(this, &ScoreStreakView::OnDropped);
  ScoreStreak::Cleared.Add(this, &ScoreStreakView::Reset);
  ScoreStreak::AnimatesBank = true;
  Reset();
}

void ScoreStreakView::OnDisabled() {
  ScoreStreak::Grew.Remove(this, &ScoreStreakView::OnGrew);
  ScoreStreak::Banked.Remove(this, &ScoreStreakView::OnBanked);
  ScoreStreak::Dropped.Remove(this, &ScoreStreakView::OnDropped);
  ScoreStreak::Cleared.Remove(this, &ScoreStreakView::Reset);
  ScoreStreak::AnimatesBank = false;
  Reset();
  ScoreStreak::Reveal(ScoreStreak::Unshown);
}

void ScoreStreakView::Reset() {
  StopRoutines();
  flight_.Stop();
  if (const auto bank = Expected<ScoreBankFeedback>()) bank->ResetFeedback();
  Hide();
  if (progressBar) progressBar->ResetFillColor();
}

void ScoreStreakView::Hide() {
  streak_.Stop();
  rainbowLabel_ = rainbowBar_ = false;
  shownTier_ = -1;
  if (streakGroup) streakGroup->SetAlpha(0);
  if (!streakRoot) return;
  streakRoot->SetPosition(streakHome_);
  streakRoot->Object().SetActive(false);
}

void ScoreStreakView::RevealAll() {
  StopRoutines();
  ScoreStreak::Reveal(ScoreStreak::Unshown);
}

void ScoreStreakView::Write(std::int64_t points) {
  if (!streakLabel) return;
  streakLabel->SetText(Format(labelFormat, AbbrevationUtility::AbbreviateScore(static_cast<double>(points))));
}

// ---- passing a ring ----

void ScoreStreakView::OnGrew(int count, std::int64_t pending) {
  flight_.Finish();
  if (count == 1) RevealAll();
  if (!streakRoot) return;
  const bool wasShown = streakRoot->Object().IsActive();
  const int tierIndex = TierFor(count), previous = std::exchange(shownTier_, tierIndex);
  const Tier tier = tierIndex < 0 ? Tier{.color = labelDefaultColor_} : tiers_[static_cast<std::size_t>(tierIndex)];
  rainbowLabel_ = rainbowBar_ = tier.rainbow;
  streakRoot->Object().SetActive(true);
  streakRoot->SetPosition(streakHome_);
  Write(pending);
  if (streakLabel) streakLabel->SetColor(tier.rainbow ? Color::White : tier.color);
  if (progressBar && !tier.rainbow) progressBar->SetFillColor(tier.color);
  if (count == 1 || !wasShown) {
    Appear(tier.scale);
  } else {
    Punch(tier.scale, tierIndex == previous ? growPunch : tierUpPunch);
  }
}

void ScoreStreakView::Appear(float scale) {
  streak_.Stop();
  streakRoot->Place().SetScale(0);
  Sequence steps;
  steps.Then(streakRoot->Place().ScaleTo(scale, appearDuration).Ease(Ease::OutBack));
  if (streakGroup) {
    streakGroup->SetAlpha(0);
    steps.With(streakGroup->FadeTo(1, appearDuration));
  }
  streak_ = steps.InRealTime().Play(streakRoot);
}

void ScoreStreakView::Punch(float scale, float punch) {
  streak_.Stop();
  if (streakGroup) streakGroup->SetAlpha(1);
  Transform& place = streakRoot->Place();
  Sequence steps;
  steps.Then(place.ScaleTo(scale * (1 + punch), growPunchDuration * 0.35f).Ease(Ease::OutQuad));
  steps.Then(place.ScaleTo(scale, growPunchDuration * 0.65f).Ease(Ease::OutBack));
  streak_ = steps.InRealTime().Play(streakRoot);
}

// ---- the end of a streak ----

void ScoreStreakView::OnBanked(int count, std::int64_t amount) {
  flight_.Finish();
  rainbowBar_ = false;
  if (progressBar) progressBar->ResetFillColor();
  const Ref<ScoreBankFeedback> bank = ScoreBankFeedback::Instance();
  if (!bank || !streakRoot || !streakRoot->Object().IsActive()) {
    Hide();
    StartRoutine(Reveal(amount));
    return;
  }
  streak_.Stop();
  streakRoot->Place().SetScale(shownTier_ < 0 ? 1 : tiers_[static_cast<std::size_t>(shownTier_)].scale);
  Write(amount);
  if (streakGroup) streakGroup->SetAlpha(1);
  const auto land = [this, bank, count, amount] {
    Hide();
    if (bank) bank->Land(count >= bankBurstMinCount);
    if (IsAwake()) {
      StartRoutine(Reveal(amount));
    } else {
      ScoreStreak::Reveal(amount);
    }
  };
  flight_ = bank->Fly(*streakRoot, streakGroup, {}, land);
}

Routine ScoreStreakView::Reveal(std::int64_t amount) {
  const Ref<ScoreBankFeedback> bank = ScoreBankFeedback::Instance();
  if (bank) {
    co_await bank->CountUp(amount, ScoreStreak::Reveal);
  } else {
    ScoreStreak::Reveal(amount);
  }
}

void ScoreStreakView::OnDropped() {
  rainbowBar_ = false;
  if (progressBar) progressBar->ResetFillColor();
  if (!streakRoot || !streakRoot->Object().IsActive()) return Hide();
  streak_.Stop();
  Sequence steps;
  steps.Then(streakRoot->MoveTo(streakHome_ - Vec2{0, dropDistance}, dropDuration).Ease(Ease::InQuad));
  if (streakGroup) steps.With(streakGroup->FadeTo(0, dropDuration));
  steps.Call([this] { Hide(); });
  streak_ = steps.InRealTime().Play(streakRoot);
}

void ScoreStreakView::OnLateFrame() {
  if (!rainbowLabel_ && !rainbowBar_) return;
  const double turns = Clock::RealTime() * rainbowSpeed;
  if (rainbowBar_ && progressBar) progressBar->SetFillColor(OfHue(turns, rainbowSaturation, rainbowBrightness));
  if (!rainbowLabel_ || !streakLabel) return;
  for (int letter = streakLabel->LetterCount() - 1; letter >= 0; --letter) {
    streakLabel->ColorLetter(
        letter, OfHue(turns - static_cast<float>(letter) * rainbowSpread, rainbowSaturation, rainbowBrightness));
  }
}

}  // namespace game
