/*
 * Moves, shows or hides interface elements to suit the navigation bar, the banner and the
 * configuration. The two followers first store a resting position and later add the current height
 * to that, not to the present position, so repeated updates do not add up. Both listen to
 * NavBarCanvasSwitcher; StandsOnNavBar also compares its canvas scale in each frame, since its
 * offset depends on it. The other components decide from their fields whenever they are enabled.
 */
#include "game/home/tabs/NavBarFollowers.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/parts/widgets/RectEdgeExtensions.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {

void NavBarBannerOffsetFollower::OnCreated() {
  if (const Ref<Rect> area = Get<Rect>()) defaultAnchoredPosition_ = area->Position();
}
void NavBarBannerOffsetFollower::OnEnabled() {
  NavBarCanvasSwitcher::NavigationBarOffsetApplied.Add(this, &NavBarBannerOffsetFollower::Apply);
  // Catches up with an offset that was applied before this component began to listen or while it
  // was disabled.
  if (NavBarCanvasSwitcher::HasAppliedNavigationBarOffset) Apply(NavBarCanvasSwitcher::CurrentNavigationBarOffset);
}
void NavBarBannerOffsetFollower::OnDisabled() {
  NavBarCanvasSwitcher::NavigationBarOffsetApplied.Remove(this, &NavBarBannerOffsetFollower::Apply);
}
void NavBarBannerOffsetFollower::Apply(float offset) {
  // With a resting height of 10, offsets of 50 and then 30 give 60 and then 40.
  if (const Ref<Rect> area = Get<Rect>()) area->SetPosition(defaultAnchoredPosition_ + Vec2{0, offset});
}

void StandsOnNavBar::OnStart() {
  place_ = Get<Rect>()->Position();
  const Ref<NavBarManager> bar = Expected<NavBarManager>();
  if (!bar) return;
  bar->onNavBarShowed.Add(this, &StandsOnNavBar::Follow);
  NavBarCanvasSwitcher::NavigationBarOffsetApplied.Add(this, [this](float) { Follow(); });
  Follow();
}
// Height of the banner in the first levels, which have no navigation bar.
static float BannerOfLevels() {
  const VTL_BannerTriggerConfig& wanted = Config<VTL_BannerTriggerConfig>();
  const bool isThere = (wanted.gameplay || wanted.gameplayPreStart) && VortelAdsManager::CanShowBanner();
  return isThere ? VortelAdsManager::bannerHeight : 0;
}
void StandsOnNavBar::OnFrame() {
  if (scale_ != FindAbove<Canvas>()->Scale() && NavBarManager::Instance()) Follow();
}
void StandsOnNavBar::Follow() {
  // The higher of bar and banner counts, and dividing by the canvas scale converts it to the
  // canvas's own units: a bar of 120 and a banner of 150 at scale 2 move the object up by 75.
  const float top = std::max(NavBarManager::Instance()->canvasSwitcher->Top(), BannerOfLevels());
  scale_ = FindAbove<Canvas>()->Scale();
  Get<Rect>()->SetPosition(place_ + Vec2{0, top / scale_});
}

void HideIfNavBar::OnEnabled() { (target ? *target : Object()).SetActive(false); }

void ShowIfNavBar::OnEnabled() {
  if (!target) return;
  const Ref<NavBarLegacyGenericButton> tab = target->Get<NavBarLegacyGenericButton>();
  const bool isMapTab = tab && tab->buttonType == NavBarButtonType::Map;
  if (isMapTab && !Config<LevelStartUIConfig>().mapButtonEnabled) return target->SetActive(false);
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  const bool hasMap = !scenes || scenes->IsSagaMapAppearLevelPassed();
  // `onlyIfNoSagaMap` wins if both flags are set; with neither, the target is shown. Without a
  // SceneLoader the map counts as reached.
  target->SetActive(onlyIfNoSagaMap ? !hasMap : !onlyIfSagaMap || hasMap);
}

void MoveIfNavBar::OnEnabled() {
  if (!forceWithNewSkinShop) return;
  const auto [x, y, z, w] = newPosition;
  const Ref<Rect> area = Get<Rect>();
  switch (moveType) {
    case NavBarMoveType::pos:
      return Place().SetPosition({x, y, z});
    case NavBarMoveType::localPos:
      return Place().SetLocalPosition({x, y, z});
    case NavBarMoveType::rectPos:
      return area ? area->SetPosition({x, y}) : void();
    case NavBarMoveType::offset:
      // The other types return above; only this one goes on to the edges below, and it uses all
      // four numbers.
      break;
  }
  if (!area) return;
  SetLeft(*area, x);
  SetRight(*area, y);
  SetTop(*area, z);
  SetBottom(*area, w);
}

}  // namespace game
