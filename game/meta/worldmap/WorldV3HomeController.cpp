#include "game/meta/worldmap/WorldV3HomeController.h"

#include <utility>

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/meta/worldmap/CountryMilestonesController.h"
#include "game/meta/worldmap/PaintBucketInMainMenuButtonView.h"
#include "game/meta/worldmap/ServiceLocator.h"
#include "game/meta/worldmap/WorldV3Controller.h"
#include "game/meta/worldmap/WorldV3HomeView.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void WorldV3HomeController::OnStart() {
  homeView->paintBucketInMainMenuButtonView->Click.Add(this, [this] {
    const auto world = WorldV3Controller::Instance();
    const auto watched = [self = Ref<WorldV3HomeController>(*this)] {
      if (self) self->isBucketDue_ = false;
    };
    if (world) world->PaintForVideo(Config<PaintBucketInMainMenuConfig>().fillAmount, watched);
  });
}

void WorldV3HomeController::SetHomeVisibility(bool isVisible) {
  if (homeView) homeView->Object().SetActive(isVisible);
}

bool WorldV3HomeController::IsHomeVisible() const { return homeView && homeView->Object().IsActiveInScene(); }

void WorldV3HomeController::UpdateHome() {
  const auto world = WorldV3Controller::Instance();
  const WorldV3CountryModel* const country = world ? world->CurrentPlayerFillingCountry() : nullptr;
  if (!country || !homeView) return;
  const bool isCompleted = world->IsInWorldCompletedMode();
  const float progress = world->CurrentPlayerFillingProgress();
  homeView->UpdateView(*country, isCompleted ? 1 : progress);
  if (isCompleted) homeView->SetPrizesEnabled(false);
  UpdatePaintBucket(progress);
}

void WorldV3HomeController::UpdatePaintBucket(float progress) {
  const PaintBucketInMainMenuConfig& config = Config<PaintBucketInMainMenuConfig>();
  CountTowardsPaintBucket(config.gamesPlayedIntervalToShow);
  PaintBucketInMainMenuButtonView& offer = *homeView->paintBucketInMainMenuButtonView;
  offering_.Stop();
  offer.SetFillAmount(RoundToInt(config.fillAmount * 100.0));
  offer.SetEnabled(false);
  const bool isActive = config.isEnabled && CountryMilestonesController::IsActive();
  const bool hasRoom = progress + config.fillAmount < 1 && !WorldV3Controller::Instance()->IsRoundArena();
  if (isActive && isBucketDue_ && hasRoom) offering_ = StartRoutine(OfferPaintBucket());
}

// Once for each level, however often the screen is shown in between.
void WorldV3HomeController::CountTowardsPaintBucket(int interval) {
  constexpr const char* timesWithout = "PaintBucketShowCount";
  const int played = ServiceLocator::GetGameCount(true);
  if (std::exchange(gamesPlayed_, played) == played) return;
  const int times = Preferences::GetInt(timesWithout);
  isBucketDue_ = times >= interval;
  Preferences::Set(timesWithout, isBucketDue_ ? 0 : times + 1);
}

Routine WorldV3HomeController::OfferPaintBucket() {
  co_await Until([] { return sdk::MorvikTevla::IsRewardedVideoAvailable(); });
  homeView->paintBucketInMainMenuButtonView->SetEnabled(true);
  sdk::MorvikTevla::OnRewardedVideoButtonShown("paintbucket_in_mainmenu");
}

}  // namespace game
