/*
 * Keeps the owner, the lock and the marks of one country, and draws them through the
 * WorldV3MapSights that it is given by reference. The look follows from the owner and the lock
 * alone: their setters call UpdateView, which picks one kind of land. Marks are objects created on
 * demand, and each Show method removes its earlier mark first, so there is at most one of a kind.
 * To animate a fill, call PrepareFillAnimation before PlayFillAnimation, since only the first
 * names the country.
 */
#include "game/world/map/WorldV3CountryView.h"

#include <algorithm>
#include <utility>

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/world/map/WorldV3HapticsController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3ContinentSegmentationController.h"

namespace game {

// Clears the reference as well as the object, since other methods test these references to see
// whether a mark exists. Does nothing much on null.
template <class T>
static void Remove(Ref<T>& view) {
  if (view) view->Object().Destroy();
  view = nullptr;
}

// ---- position ----

WorldV3Outlines::Box WorldV3CountryView::Bounds() const {
  const auto* const outline = WorldV3Outlines::Of(WorldV3Outlines::Detail::Far).Find(countryModel_);
  if (outline) return outline->MainBox();
  // Without an outline, the box is one unit wide and high around the country's position: (10, 20)
  // gives (9.5, 19.5) to (10.5, 20.5).
  const Vec2 middle = WorldV3Outlines::OnMap(countryModel_.position), half = {0.5f, 0.5f};
  return {middle - half, middle + half};
}
Vec3 WorldV3CountryView::GetCenterPosition() const {
  const Vec2 middle = WorldV3Outlines::OnMap(countryModel_.position);
  LogInfo("@@ GetCenterPosition: ({:.2f}, {:.2f}, 0.00)", middle.x, middle.y);
  return {middle.x, middle.y, 0};
}
void WorldV3CountryView::SetObjectPositionToCenter(Transform& object) const {
  const Vec2 middle = WorldV3Outlines::OnMap(countryModel_.position);
  // At local zero the object has its parent's depth. The next line keeps that z and replaces only
  // x and y.
  object.SetLocalPosition({});
  object.SetPosition({middle.x, middle.y, object.Position().z});
}

// ---- look ----

void WorldV3CountryView::SetOwner(const WorldV3PlayerModel* player) {
  owner_ = player;
  UpdateView();
}
void WorldV3CountryView::SetLockedAsContinent(bool isLocked) {
  // Repaints only on a change, as the map sets the lock of every country on each update.
  if (std::exchange(isLockedAsContinent_, isLocked) != isLocked) UpdateView();
}
void WorldV3CountryView::UpdateView() {
  using Land = WorldV3MapSights::Land;
  // The lock is tested first, so an owned country on a closed continent still looks locked.
  sights_.Paint(countryModel_,
                isLockedAsContinent_              ? Land::Locked
                : owner_ && owner_->isLocalPlayer ? Land::Own
                : owner_                          ? Land::Rival
                                                  : Land::Free,
                owner_);
}

// Rises in 0.2 s, holds 0.05 s and fades in 0.3 s, while the filled share stays the same. It holds
// the sights, not the country view.
static Sequence FlashOf(Ref<WorldV3MapSights> sights, float filled, float strongest) {
  const auto flash = [sights, filled](double strength) { sights->SetFilling(filled, static_cast<float>(strength)); };
  return Sequence().Then(Change(0, strongest, 0.2f, flash)).Pause(0.05f).Then(Change(strongest, 0, 0.3f, flash));
}
void WorldV3CountryView::Flash() { sights_.filling = FlashOf(sights_, 1, 0.4f).Play(sights_); }

void WorldV3CountryView::PrepareFillAnimation() { sights_.ShowFilling(&countryModel_, 0); }
// The whole animation takes 1.3 s: 0.7 s of filling, a pause of 0.05 s and a flash of 0.55 s. The
// returned wait covers only the first 0.75 s, so callers can act as the flash begins.
Wait WorldV3CountryView::PlayFillAnimation(float from, float to) {
  constexpr float seconds = 0.7f;
  const Ref<WorldV3MapSights> sights = sights_;
  WorldV3HapticsController::PlayFillHaptics(sights, seconds);
  const auto fill = [sights](double filled) { sights->SetFilling(static_cast<float>(filled), 0); };
  constexpr float pause = 0.05f;
  sights->filling =
      Sequence().Then(Change(from, to, seconds, fill)).Pause(pause).Then(FlashOf(sights, to, 1)).Play(sights);
  return Seconds(seconds + pause);
}

// ---- marks ----

// Countries on closed continents are not visible.
bool WorldV3CountryView::IsLatest() const {
  // Needs an owner; the caller checks for one. Searches from the end of the owner's list: if the
  // last of A, B and C lies on a closed continent, B is the latest. If all are closed, none is.
  const auto continents = WorldV3ContinentSegmentationController::Instance();
  const auto isSeen = [&](const WorldV3CountryRef& one) {
    return !WorldV3ContinentSegmentationController::IsActive() || !continents || continents->IsCountryUnlocked(*one);
  };
  const auto last = std::ranges::find_if(owner_->countries.rbegin(), owner_->countries.rend(), isSeen);
  return last != owner_->countries.rend() && *last == &countryModel_;
}

void WorldV3CountryView::SetProfilePictureEnabled(bool isEnabled) {
  if (owner_ && owner_->isLocalPlayer) return;
  // The picture is rebuilt even if it is already shown, so a repeated call updates its crown and
  // whether it counts as the latest.
  Remove(opponentProfileView_);
  if (!isEnabled || indicatorView_ || !owner_) return;
  const bool isLatest = IsLatest();
  opponentProfileView_ = sights_.AddProfile(countryModel_, *owner_, isLatest);
  opponentProfileView_->SetPlayer(*owner_);
  opponentProfileView_->SetCrownEnabled(owner_->isInLead && isLatest);
}

void WorldV3CountryView::ShowPickIndicator(int index) {
  constexpr float oneAfterAnother = 0.09f;
  // The marks pop up one after another: index 0 at once, index 3 after 0.27 s.
  const float delay = oneAfterAnother * static_cast<float>(index);
  Remove(indicatorView_);
  indicatorView_ = sights_.AddPick(countryModel_, owner_, index);
  // Hidden instantly first, so that the delayed call below has something to reveal.
  indicatorView_->SetVisible(false, true);
  indicatorView_->SetVisible(true, false, delay);
  indicatorView_->StartIdleAnimation();
  SetProfilePictureEnabled(false);
}
void WorldV3CountryView::HidePickIndicator() {
  // Only hides the mark. The reference stays set, and so keeps the profile picture away, until
  // Clear or the next ShowPickIndicator.
  if (indicatorView_) indicatorView_->SetVisible(false, false);
  sights_.EndChoice(countryModel_);
}

void WorldV3CountryView::ShowUpgradeIndicator(const WorldV3CountryUpgradeModel& upgradeModel) {
  Remove(upgradeIndicatorView_);
  upgradeIndicatorView_ = sights_.AddUpgrade(countryModel_);
  upgradeIndicatorView_->SetUpgradeState(upgradeModel);
}
void WorldV3CountryView::SetUpgradeIndicatorVisible(bool isVisible, bool instantly) {
  if (upgradeIndicatorView_) upgradeIndicatorView_->SetVisible(isVisible, instantly);
}
void WorldV3CountryView::SetHighlighted(bool isHighlighted) {
  if (upgradeIndicatorView_) upgradeIndicatorView_->SetHighlighted(isHighlighted);
}

Ref<WorldV3QuestIndicatorView> WorldV3CountryView::ShowQuestIndicator(const WorldV3ActiveQuestModel& quest) {
  Remove(questIndicatorView_);
  questIndicatorView_ = sights_.AddQuest(countryModel_);
  questIndicatorView_->SetQuest(quest);
  return questIndicatorView_;
}

void WorldV3CountryView::Clear() {
  sights_.EndChoice(countryModel_);
  Remove(indicatorView_);
  Remove(opponentProfileView_);
  Remove(upgradeIndicatorView_);
  Remove(questIndicatorView_);
  // Comes last and repaints the country as free, or as locked, since the lock is kept.
  SetOwner(nullptr);
}

}  // namespace game
