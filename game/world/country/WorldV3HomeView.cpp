/*
 * Shows the country's fill, the ball at the edge of the colour and the percentage indicator, all
 * driven by one progress value. Each change goes through SetProgress, either once or for each step
 * of a tween, and places the fill, the ball and the indicator in that order.
 * `currentAnimatedProgress_` is what the screen shows now, while `oldProgress_` is where the next
 * animation begins. The indicator needs the texture model, so it is not placed until
 * SetTextureDetails has been called; DoReset then applies the new shape.
 */
#include "game/world/country/WorldV3HomeView.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/texts/PercentText.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/CountryMilestonesController.h"
#include "game/world/country/WorldV3CountryFillIndicatorView.h"
#include "game/world/country/WorldV3CountryFillView.h"
#include "game/world/map/WorldV3HapticsController.h"

namespace game {

// The player's progress, as the screen shows it.
static float CurrentProgress() {
  const auto world = WorldV3Controller::Instance();
  if (!world || !WorldV3Controller::IsActive()) return 0;
  return world->IsInWorldCompletedMode() ? 1 : world->CurrentPlayerFillingProgress();
}

// Runs its assignment once. Other methods call it too, so that they work before OnEnabled and do
// not animate from 0 to progress the player already had.
void WorldV3HomeView::Initialize() {
  if (!std::exchange(isInitialized_, true)) oldProgress_ = currentAnimatedProgress_ = CurrentProgress();
}
void WorldV3HomeView::OnEnabled() {
  Initialize();
  if (currentAnimatedProgress_ >= 1) HideIndicator();
}

void WorldV3HomeView::UpdateView(const WorldV3CountryModel* country) {
  if (flag) flag->Object().SetActive(country != nullptr);
  if (title) title->Object().SetActive(country != nullptr);
  if (flag && country) flag->SetSprite(country->Flag());
  if (title && country) title->SetText(LocalizationManager::Capitals(country->Title()));
}

// ---- shape ----

void WorldV3HomeView::SetTextureDetails(const WorldV3CountryTextureModel& model) {
  LogInfo("@@ SetTextureDetails {}", model.Points().size());
  countryTextureModel_ = model;
}

void WorldV3HomeView::DoReset() {
  Initialize();
  // A running tween would go on calling SetProgress with values from before the reset.
  StopTweens(this);
  HideIndicator();
  if (!countryTextureModel_) return;
  oldProgress_ = CurrentProgress();
  SetProgress(oldProgress_);
  // At progress 0, SetProgress leaves the indicator hidden, so this call is needed to show it.
  if (oldProgress_ < 1) ShowIndicator();
}

float WorldV3HomeView::ClampFractionToVisible(float value) const {
  return countryFillView->ClampFractionToVisible(value);
}

// ---- progress ----

void WorldV3HomeView::SetProgress(float value) {
  Initialize();
  currentAnimatedProgress_ = value;
  countryFillView->SetValue(value);
  // The ball must be placed before the indicator, whose height depends on the ball's position.
  PlaceBall();
  TryUpdateIndicatorTargetPosition();
}

// Returns the lowest Y of the indicator. The content below is highest in the middle; at the sides, a lower indicator
// leaves room for the ball.
float WorldV3HomeView::LowestIndicatorAt(float x) const {
  constexpr float middle = 280, passage = 60, lower = 110;
  const float aside = std::abs(x - countryFillView->Area().Size().x / 2);
  // Up to 280 from the middle the limit is `lowestIndicator`; at 310 it is 55 lower, and from 340
  // on it is 110 lower. The slope avoids a jump while the indicator moves.
  return lowestIndicator - lower * std::clamp((aside - middle) / passage, 0.0f, 1.0f);
}
// How far the ball's position must be above the indicator, so that the ball covers no text.
static float OverFlag(const Rect& ball) {
  constexpr float tip = 12;
  // The pivot's height above the ball's lower end, less an overlap of 12: a ball 100 high with its
  // pivot at 0.5 gives 38.
  return ball.Size().y * ball.GetLayout().pivot.y - tip;
}
// Moves the indicator below the ball where the land is low.
float WorldV3HomeView::HeightBelowBall(Vec2 place) const {
  const Rect &ball = *playerAvatar, &share = *fillIndicatorView->target;
  // Widths of 100 and 80 no longer overlap when the centres are more than 90 apart; the indicator
  // can then stay at the coast.
  const bool isAside = std::abs(ball.Position().x - place.x) > (ball.Size().x + share.Size().x) / 2;
  return isAside ? place.y : std::min(place.y, ball.Position().y - OverFlag(ball));
}

void WorldV3HomeView::TryUpdateIndicatorTargetPosition() {
  Initialize();
  if (!countryTextureModel_) return;
  const float progress = currentAnimatedProgress_;
  fillIndicatorView->SetText(PercentText(RoundToInt(progress * 100.0)));
  const Vec2 size = countryFillView->Area().Size(), edge = countryTextureModel_->EdgeAt(progress);
  targetPosition_ = {size.x * edge.x, size.y * edge.y};
  // The lower limit wins over the place below the ball. PlaceBall raises the ball by the same
  // limit, which leaves room for the indicator under it.
  targetPosition_.y = std::max(HeightBelowBall(targetPosition_), LowestIndicatorAt(targetPosition_.x));
  UpdateIndicatorPosition();
  // The visibility test keeps the appear animation from starting again at each step of a tween.
  if (progress > 0 && progress < 1 && !isIndicatorVisible_) ShowIndicator();
}
void WorldV3HomeView::UpdateIndicatorPosition() { fillIndicatorView->SetPosition(targetPosition_); }

// Moves the screen from the last shown progress to the player's current one. Returns an empty
// Playback if the change is instant, otherwise the tween of two seconds.
Playback WorldV3HomeView::AnimateHomeToCurrent(bool instantly, bool playHaptics, float delay, Ease ease) {
  Initialize();
  const float current = CurrentProgress();
  LogInfo("@@ AnimateHomeToCurrent old: {:.7g} new: {:.7g}", oldProgress_, current);
  if (current < oldProgress_) {  // the country has changed
    ResetSlidersToZero();
    oldProgress_ = 0;
  }
  countryFillView->SetMilestonePositions();
  // Must follow SetMilestonePositions, which closes all gifts; this opens those already passed.
  countryFillView->SetMilestonesClaimedUntil(current);
  // Must come before the new tween is played, since it stops all tweens that belong to this view.
  StopTweens(this);
  if (instantly) {
    oldProgress_ = current;
    SetProgress(current);
    if (current >= 1) HideIndicator();  // a full country has no indicator
    return {};
  }
  constexpr float seconds = 2;
  if (playHaptics) WorldV3HapticsController::PlayFillHaptics(*this, seconds, delay);
  // The wave gets the same duration, delay and ease as the progress, so both move together.
  countryFillView->AnimateHandles(seconds, delay, ease);
  const auto show = [this, current](double progress) {
    oldProgress_ = current;  // only now: if stopped during the delay, the next animation begins at the same progress
    SetProgress(static_cast<float>(progress));
  };
  return Change(oldProgress_, current, seconds, show).Delay(delay).Ease(ease).Play(this);
}

void WorldV3HomeView::ResetSlidersToZero() { countryFillView->SetValue(0); }
void WorldV3HomeView::SetFillVisible(bool isVisible) { countryFillView->SetSlidersActive(isVisible); }

void WorldV3HomeView::ShowIndicator() {
  isIndicatorVisible_ = true;
  // Placed before it is enabled, so that it does not appear at an outdated position.
  UpdateIndicatorPosition();
  fillIndicatorView->SetEnabled(true);
  fillIndicatorView->PlayAppearAnimation();
}
void WorldV3HomeView::HideIndicator() {
  isIndicatorVisible_ = false;
  fillIndicatorView->SetEnabled(false);
}

void WorldV3HomeView::SetPrizes(const CountryMilestonesContentModel& content) { countryFillView->SetPrizes(content); }
void WorldV3HomeView::SetPrizesEnabled(bool isEnabled) { countryFillView->SetMilestonesEnabled(isEnabled); }

// ---- ball ----

// Finds a place at the edge of the colour, within the screen and beside the gifts. Unset if the country is too narrow.
static std::optional<float> BallPlace(float progress, float landWidth) {
  constexpr float room = 112, farthest = 0.22f, step = 0.01f;
  const std::vector<float> gifts = CountryMilestonesController::Fractions();
  const auto isFree = [&](float place) {
    // Gifts keep a fixed distance in units of the screen, so on narrow land they block a larger
    // share of the progress.
    const auto covers = [&](float gift) { return std::abs(place - gift) * landWidth < room; };
    return place >= 0.04f && place <= 0.97f && std::ranges::none_of(gifts, covers);
  };
  // Tries nearer places first and, at equal distance, the one inside the colour. With land 1000
  // wide and progress and a gift both at 0.5, the first free place is 0.38. With land 400 wide,
  // the gift blocks 0.28 to each side, beyond the reach of the search.
  for (float way = 0; way < farthest; way += step) {
    for (const float place : {progress - way, progress + way}) {
      if (isFree(place)) return place;
    }
  }
  return {};
}

// Finds a place inland, if possible beside the gifts and within the colour.
static Vec2 InlandBallPlace(const WorldV3CountryFillView& country, const Rect& ball, float progress) {
  constexpr float farthest = 0.3f, step = 0.02f, first = 0.2f, last = 0.8f;
  // `toMiddle` leads from the pivot to the ball's middle, which TouchesGift expects: a height of
  // 100 and a pivot at 0.2 give 30 upwards.
  const Vec2 reach = ball.Size() * 0.5f, toMiddle = {0, ball.Size().y * (0.5f - ball.GetLayout().pivot.y)};
  for (float way = 0; way < farthest; way += step) {
    // Searches only backwards, to stay within the colour. The clamp keeps the ball off the narrow
    // ends, so below 0.2 it stands ahead of the colour.
    const Vec2 place = country.CenterAt(std::clamp(progress - way, first, last));
    if (!country.TouchesGift(place + toMiddle, reach)) return place;
  }
  // Every tried place touches a gift, so the ball covers one rather than vanish.
  return country.CenterAt(std::clamp(progress, first, last));
}

void WorldV3HomeView::PlaceBall() {
  const std::optional<float> coast = BallPlace(currentAnimatedProgress_, countryFillView->LandWidth());
  Vec2 place = coast ? countryFillView->PlaceAt(*coast)
                     : InlandBallPlace(*countryFillView, *playerAvatar, currentAnimatedProgress_);
  // On low land the ball is lifted until the indicator fits below it.
  place.y = std::max(place.y, LowestIndicatorAt(place.x) + OverFlag(*playerAvatar));
  playerAvatar->SetPosition(place);
  playerAvatar->Object().SetActive(isAvatarVisible_);
}
void WorldV3HomeView::SetAvatarVisibility(bool isVisible) {
  // Remembered because PlaceBall applies it again at each change of progress; otherwise a hidden
  // ball would reappear.
  isAvatarVisible_ = isVisible;
  playerAvatar->Object().SetActive(isVisible);
}

}  // namespace game
