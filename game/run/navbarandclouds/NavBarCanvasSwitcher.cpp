#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"

#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/run/adverts/VortelAdsManager.h"

namespace game {

void NavBarCanvasSwitcher::OnCreated() {
  for (const Bar& bar : {transparentCanvas, transparentCanvas_B}) {
    if (!bar.navBarCanvas) continue;
    bar.navBarCanvas->SetAlpha(0);
    bar.navBarCanvas->Object().SetActive(false);
  }
  if (const Ref<Rect> moved = Active().rectTransform; moved && modifyBottomBar) {
    const float down = bottomModifierTransparentNavBar + (ShouldUseNoBannerPosition() ? bottomModifierNoBanner : 0);
    moved->SetPosition(moved->Position() + Vec2{0, down});
  }
  Publish(GetPlayButtonOffset());
  VortelAdsManager::BannerAnswered.Add(this, &NavBarCanvasSwitcher::MakeRoom);
}

void NavBarCanvasSwitcher::Publish(float offset) {
  CurrentNavigationBarOffset = offset;
  HasAppliedNavigationBarOffset = true;
  NavigationBarOffsetApplied.Raise(offset);
}

void NavBarCanvasSwitcher::MakeRoom(bool hasBanner) {
  if (!modifyBottomBar || ShouldUseNoBannerPosition() || std::exchange(hasRoom_, hasBanner) == hasBanner) return;
  if (const Ref<Rect> moved = Active().rectTransform)
    moved->SetPosition(moved->Position() + Vec2{0, hasBanner ? -bottomModifierNoBanner : bottomModifierNoBanner});
  Publish(hasBanner ? playButtonBannerOffset : 0);
}

NavBarCanvasSwitcher::Bar& NavBarCanvasSwitcher::Active() {
  const bool isNew = Config<KWNewUIButtonsConfig>().IsNewNavBar;
  Bar &wanted = isNew ? transparentCanvas_B : transparentCanvas,
      &other = isNew ? transparentCanvas : transparentCanvas_B;
  return !wanted.navBarCanvas && other.navBarCanvas ? other : wanted;
}
Ref<Group> NavBarCanvasSwitcher::GetCanvasGroup() {
  const Ref<Group> bar = Active().navBarCanvas;
  bar->Object().SetActive(true);
  return bar;
}

bool NavBarCanvasSwitcher::ShouldUseNoBannerPosition() { return !Config<VortelMasterADConfig>().IsMasterBannerEnabled; }
float NavBarCanvasSwitcher::GetPlayButtonOffset() const {
  return modifyBottomBar && !ShouldUseNoBannerPosition() ? playButtonBannerOffset : 0;
}

float NavBarCanvasSwitcher::Top() {
  const Ref<Rect> bar = Active().rectTransform;
  return bar && bar->Object().IsActive() ? bar->Position().y + bar->Size().y : 0;
}

void NavBarCanvasSwitcher::Show(const Ref<GameObject>& badge, bool shown) {
  if (badge) badge->SetActive(shown);
}

}  // namespace game
