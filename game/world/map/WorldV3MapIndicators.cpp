/*
 * Keeps the marks on the map in step with the game. Rivals' marks and upgrade flags subscribe to a
 * controller when they start and redraw on its events, while the quest mark compares its country
 * with the current quest in every frame. CountryModel ties a mark to its country and decides which
 * events concern it. The pulse and the highlight both animate highlightScale_.
 */
#include "game/world/map/WorldV3MapIndicators.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/world/map/WorldV3CameraController.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3EconomyController.h"

namespace game {

// ---- countries to choose ----

float WorldV3AbstractCountryIndicatorView::GetScale() const {
  return WorldV3AbstractIndicatorView::GetScale() * WorldV3CameraController::Instance()->CountryIndicatorScale;
}
void WorldV3AbstractCountryIndicatorView::StartIdleAnimation() {
  Change(1, 1.04, 0.7f, [this](double now) { highlightScale_ = static_cast<float>(now); })
      .Ease(Ease::InOutSine)
      .BackAndForth(Tween::Forever)
      .Play(Get<Rect>());
}

void WorldV3OpponentCountryIndicatorView::OnStart() {
  WorldV3SimulationController::Instance()->ShieldsChange.Add(this, [this](const WorldV3CountryModel& which) {
    const WorldV3PlayerModel* const owner = WorldV3SimulationController::Instance()->GetCountryOwner(which);
    // Shields belong to the rival, not to the country. A change on another of his countries
    // therefore passes this check too and recolours this mark, but only the mark of the country in
    // the event bursts a shield.
    if (!owner || !owner->Owns(CountryModel)) return;
    // The remaining count is also the index of the shield just lost: with 2 of 3 left, shields[2]
    // bursts. A full count bursts nothing, which keeps the index in range.
    const bool isHere = &which == CountryModel && owner->shields < static_cast<int>(shields.size());
    if (isHere) Break(*shields[static_cast<std::size_t>(owner->shields)]);
    UpdateShields(owner->shields);
  });
}

void WorldV3OpponentCountryIndicatorView::SetPlayer(const WorldV3PlayerModel& player) {
  profilePictureImage->SetSprite(player.profilePicture);
  UpdateShields(player.shields);
}
void WorldV3OpponentCountryIndicatorView::UpdateShields(int left) {
  for (std::size_t i = 0; i < shields.size(); ++i) {
    shields[i]->SetColor(static_cast<int>(i) < left ? Color::White : Color::White.WithAlpha(0.25f));
  }
}

// The shield bursts and the mark shakes, even if the next shield breaks during the animation.
void WorldV3OpponentCountryIndicatorView::Break(Picture& shield) {
  // The burst is a copy, because UpdateShields fades the shield itself right after this call.
  Picture& burst = shield.Area().AddChild<Picture>("Burst", Layout::Fill());
  burst.SetLook(shield);
  burst.SetColor(Color::White);
  burst.Place().ScaleTo(3, 0.35f).Ease(Ease::OutQuad).Play(burst);
  burst.ColorTo(Color::White.WithAlpha(0), 0.35f).Ease(Ease::InQuad).Play(burst);
  shield.Place().Parent()->ScaleTo(0.2f, 0.3f).Relative().Punch().Play(shield);
  Place().TurnTo(Rotation::Euler(0, 0, 9), 0.4f).Relative().Punch(8).Play(shield);
}

// ---- owners and actions ----

void WorldV3OpponentProfileView::SetPlayer(const WorldV3PlayerModel& player) {
  profilePicture->SetSprite(player.profilePicture);
}
void WorldV3OpponentProfileView::SetCrownEnabled(bool isEnabled) { crown->SetActive(isEnabled); }

void WorldV3OpponentProfileView::Destruct() { Object().Destroy(); }

void WorldV3UpgradeIndicatorView::OnStart() {
  if (const auto economy = Expected<WorldV3EconomyController>()) {
    economy->Upgraded.Add(this, [this](const WorldV3CountryModel& which) {
      if (&which == CountryModel) UpdateView();
    });
  }
  // Reads CountryModel if the economy controller exists, so SetUpgradeState must have run before
  // the mark starts.
  UpdateView();
}
void WorldV3UpgradeIndicatorView::SetUpgradeState(const WorldV3CountryUpgradeModel& country) {
  CountryModel = country.country;
  UpdateView();
}
void WorldV3UpgradeIndicatorView::UpdateView() {
  const auto economy = WorldV3EconomyController::Instance();
  // Without an economy controller the country counts as not complete, and the upgrade icon shows.
  const bool isCompleted = economy && economy->IsCompleted(*CountryModel);
  upgradeIcon->SetActive(!isCompleted);
  completedIcon->SetActive(isCompleted);
}

void WorldV3UpgradeIndicatorView::SetHighlighted(bool isHighlighted) {
  const Ref<Transform> layer = Place().Parent();
  // The last child is drawn on top: among 5 marks, index 4. Ending the highlight moves the flag
  // below all others, not back to its earlier place.
  Place().SetChildIndex(isHighlighted ? static_cast<int>(layer->Children().size()) - 1 : 0);
  const auto set = [this](double now) { highlightScale_ = static_cast<float>(now); };
  const Ref<Rect> area = Get<Rect>();
  // Two tweens must not write highlightScale_ at once. The new one starts from the current value,
  // so a quick change does not jump.
  StopTweens(area);
  Change(highlightScale_, isHighlighted ? 1.5 : 1, 0.2f, set).Ease(Ease::OutBack).Play(area);
}

void WorldV3QuestIndicatorView::SetQuest(const WorldV3ActiveQuestModel& quest) { CountryModel = quest.country; }
void WorldV3QuestIndicatorView::OnFrame() {
  const bool isOver = WorldV3QuestController::QuestCountry() != CountryModel;
  // The visibility check keeps later frames from hiding the mark and scheduling the call again.
  if (!isOver || !IsVisible()) return;
  SetVisible(false, false);
  constexpr double shrinks = 0.4;
  CallAfter(this, Seconds(shrinks), [this] { Object().SetActive(false); });
}

}  // namespace game
