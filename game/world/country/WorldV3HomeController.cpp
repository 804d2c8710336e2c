/*
 * Brings the home screen up to date with the player's current country and decides when to offer a
 * paint bucket for a video. UpdateHome passes the country to the view and the shapes controller,
 * sets the progress without animation, then restarts the offer. A new shape can also arrive later
 * through the Rebuild event, so a flag makes sure that each one resets the view once. The offer
 * depends on a step count kept in the preferences and on a routine that waits for the screen and a
 * video.
 */
#include "game/world/country/WorldV3HomeController.h"

#include <utility>

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/world/ServiceLocator.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/CountryMilestonesController.h"
#include "game/world/country/CountryShapesController.h"
#include "game/world/country/PaintBucketInMainMenuButtonView.h"
#include "game/world/country/WorldV3HomeView.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

static constexpr const char* timesWithout = "PaintBucketShowCount";  // steps since the last offer

void WorldV3HomeController::OnStart() {
  if (!WorldV3Controller::IsActive()) SetHomeVisibility(false);
  if (homeView && homeView->paintBucketInMainMenuButtonView) {
    homeView->paintBucketInMainMenuButtonView->Click.Add(this, &WorldV3HomeController::OnPaintBucketClicked);
  }
  if (const auto shapes = Expected<CountryShapesController>()) {
    // The flag must be set before the update, which otherwise returns without passing on the new
    // shape.
    shapes->Rebuild.Add(this, [this] {
      isShapeNew_ = true;
      UpdateTextureDetails();
    });
  }
}

void WorldV3HomeController::OnPaintBucketClicked() {
  const auto world = WorldV3Controller::Instance();
  // Clearing the cached answer ends the offer until another level is played if `countsGames` is
  // set; otherwise the next UpdateHome works out the answer anew. The reference is tested before
  // use because the callback can outlive this call.
  const auto watched = [self = Ref<WorldV3HomeController>(*this)] {
    if (self) self->isBucketDue_ = false;
  };
  if (world) world->PaintForVideo(Config<PaintBucketInMainMenuConfig>().fillAmount, watched);
}

void WorldV3HomeController::SetHomeVisibility(bool isVisible) {
  if (!homeView) return;
  homeView->Object().SetActive(isVisible);
  homeView->SetAvatarVisibility(isVisible);
}

bool WorldV3HomeController::IsHomeVisible() const { return homeView && homeView->Object().IsActiveInScene(); }

void WorldV3HomeController::SetPrizes(const CountryMilestonesContentModel& content) {
  if (homeView) homeView->SetPrizes(content);
}

// Does nothing without a current country or a view. The private methods called from here rely on
// these checks and use `homeView` and the world without testing them again.
void WorldV3HomeController::UpdateHome() {
  const auto world = WorldV3Controller::Instance();
  const WorldV3CountryModel* const country = world ? world->CurrentPlayerFillingCountry() : nullptr;
  if (!country || !homeView) return;
  const bool isCompleted = world->IsInWorldCompletedMode();
  const float progress = world->CurrentPlayerFillingProgress();
  // A null country hides the flag and title during the first-time experience.
  ShowShape(world->IsFirstTimeUserExperience() ? nullptr : country);
  // The first argument asks for an instant change, so the delay and the ease have no effect here.
  homeView->AnimateHomeToCurrent(true, false, 0.5f, Ease::InOutCubic);
  UpdatePaintBucket(progress);
  homeView->SetFillVisible(isCompleted || progress > 0);
  if (isCompleted) homeView->SetPrizesEnabled(false);
}

void WorldV3HomeController::ShowShape(const WorldV3CountryModel* country) {
  homeView->UpdateView(country);
  if (const auto shapes = Expected<CountryShapesController>()) shapes->ShowShape(country);
  UpdateTextureDetails();  // the shape may be older than this screen
}

void WorldV3HomeController::UpdateTextureDetails() {
  const auto shapes = CountryShapesController::Instance();
  if (!shapes || !homeView) return;
  const auto& model = shapes->CountryTextureModelBottom();
  // The order of the tests matters: while there is no model, the flag stays set, and the shape is
  // still delivered by a later call.
  if (!model || !std::exchange(isShapeNew_, false)) return;
  homeView->SetTextureDetails(*model);
  homeView->DoReset();
}

// ---- paint bucket ----

void WorldV3HomeController::UpdatePaintBucket(float progress) {
  if (!homeView->paintBucketInMainMenuButtonView) return;
  const PaintBucketInMainMenuConfig& config = Config<PaintBucketInMainMenuConfig>();
  PaintBucketInMainMenuButtonView& offer = *homeView->paintBucketInMainMenuButtonView;
  // An earlier offer may still be waiting; without this stop, it could show the button again after
  // it is hidden below.
  offering_.Stop();
  const int percent = RoundToInt(config.fillAmount * 100.0);
  offer.SetFillAmount(percent);
  offer.SetEnabled(false, true);
  if (!config.isEnabled || percent <= 0 || !CountryMilestonesController::IsActive()) return;
  // A bucket must not complete the country: with 0.2 per bucket, progress 0.7 allows an offer and
  // 0.85 does not.
  const bool hasRoom = progress + config.fillAmount < 1 && !WorldV3Controller::Instance()->IsRoundArena();
  // The due test comes first because it also counts the step, even when there is no room for a
  // bucket.
  if (IsPaintBucketDue(config.gamesPlayedIntervalToShow) && hasRoom) offering_ = StartRoutine(OfferPaintBucket());
}

// Counts a step and tells whether an offer is due. With an interval of 3 and a stored 0, three
// steps raise the count to 3 without an offer, and the fourth is due.
bool WorldV3HomeController::IsPaintBucketDue(int interval) {
  const int played = ServiceLocator::GetGameCount(true);
  // Repeated visits between two levels are one step and get the cached answer. `gamesPlayed_`
  // starts at -1, so the first call after a program start is counted.
  if (countsGames && std::exchange(gamesPlayed_, played) == played) return isBucketDue_;
  const int times = Preferences::GetInt(timesWithout);
  isBucketDue_ = times >= interval;
  if (!isBucketDue_) {
    Preferences::Set(timesWithout, times + 1);
  } else if (!countsGames) {
    // Here the count begins again at once. With `countsGames` it stays at or above the interval
    // until OfferPaintBucket has shown the button long enough, so an unseen offer stays due after
    // the next level.
    Preferences::Set(timesWithout, 0);
  }
  return isBucketDue_;
}

Routine WorldV3HomeController::OfferPaintBucket() {
  co_await Until([this] { return IsHomeVisible() && sdk::MorvikTevla::IsRewardedVideoAvailable(); });
  homeView->paintBucketInMainMenuButtonView->SetEnabled(true);
  sdk::MorvikTevla::OnRewardedVideoButtonShown(PaintPlacement);
  constexpr double noticed = 2;  // seconds; a player does not notice it in a shorter time
  co_await Seconds(noticed);
  // If UpdateHome stops the routine during the wait, or the player leaves the screen, the count is
  // kept.
  if (countsGames && IsHomeVisible()) Preferences::Set(timesWithout, 0);
}

}  // namespace game
