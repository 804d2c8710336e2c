/*
 * Fills the ladder of leagues and marks the player's place on it. Show puts him straight at his
 * league, while ShowRankUp first puts him one below and lets Climb move the marks up before the
 * slots are filled again. Both go through StandAt, which sets up every slot anew and so can be
 * called repeatedly. Slots and leagues must match in number and order, since the same index is
 * used for both.
 */
#include "game/meta/rewards/leagues/LeagueInfoPanel.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/config/Config.h"
#include "game/config/LeagueConfigs.h"
#include "game/flow/SceneLoader.h"
#include "game/kits/HapticController.h"
#include "game/meta/rewards/leagues/LeagueLeaderboardView.h"
#include "game/meta/rewards/leagues/LeaguesManager.h"
#include "game/meta/saga/profiles/PlayerProfile.h"
#include "game/sound/SagaMapSoundManager.h"

namespace game {

void LeagueInfoPanel::OnCreated() {
  for (const Ref<Button>& wayOut : {closeButton, infoTabCTA}) {
    if (!wayOut) continue;
    wayOut->Clicked.Add(this, [] {
      // When LeaveScreenForHome returns true, that was the way out already; otherwise only the
      // page is closed.
      if (const auto scenes = SceneLoader::Instance(); scenes && scenes->LeaveScreenForHome()) return;
      LeaguesManager::Instance()->CloseLeagueTab();
    });
  }
}

void LeagueInfoPanel::SetWaysOut(bool shown) {
  // The button is used when the configuration wants it or when there is no hint to take its place.
  // The hint follows this choice alone, so it can stay visible while the ways out are hidden.
  const bool calls = infoTabCTA && (Config<KWZLeagueConfig>().UseCTAInfoScreen || !infoTabAdapted);
  closeButton->Object().SetActive(shown);
  if (infoTabCTA) infoTabCTA->Object().SetActive(calls && shown);
  if (infoTabAdapted) infoTabAdapted->SetActive(!calls);
}

void LeagueInfoPanel::Show(const LeaguesManager& leagues) {
  SetWaysOut(true);
  StandAt(leagues, leagues.GetCurrentLeagueIndex());
}

void LeagueInfoPanel::ShowRankUp(const LeaguesManager& leagues) {
  SetWaysOut(false);
  // There is no league below the lowest one, so 0 stays 0 and the marks then move to where they
  // already are.
  StandAt(leagues, std::max(leagues.GetCurrentLeagueIndex() - 1, 0));
  StartRoutine(Climb(leagues));
}

Routine LeagueInfoPanel::Climb(const LeaguesManager& leagues) {
  constexpr float way = 1;
  const int current = leagues.GetCurrentLeagueIndex();
  const Vec2 place = slots[static_cast<std::size_t>(current)].area->Position();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);
  for (const Ref<Rect>& mark : {highlightMask, avatarIndicator}) {
    if (mark) mark->MoveTo(place, way).Ease(Ease::InBack).Play(this);
  }
  // The slots change only after the marks have arrived. The routine holds `leagues` by reference
  // across this wait, so the manager must outlive it.
  co_await Seconds(way);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
  StandAt(leagues, current);
  DOTAnimateSequence(current);
}

// The new league's medal and its share of players hop.
void LeagueInfoPanel::DOTAnimateSequence(int current) {
  // Up and down take half a second each. The hop ends at scale 1, so what hops has to be placed at
  // that scale to come back to its own size.
  constexpr float half = 0.5f, larger = 1.125f;
  const auto hop = [this](Transform& place) {
    Sequence steps;
    steps.Then(place.ScaleTo(larger, half).Ease(Ease::InQuad));
    steps.Then(place.ScaleTo(1, half).Ease(Ease::OutQuad));
    steps.Play(this);
  };
  hop(slots[static_cast<std::size_t>(current)].trophy->Place());
  if (playersPercentageText) hop(playersPercentageText->Place());
}

void LeagueInfoPanel::StandAt(const LeaguesManager& leagues, int current) {
  sky->SetUpView(leagues.GetLeagueData());
  if (playersPercentageText) playersPercentageText->SetText(leagues.GetPlayersPercentage(current, true));
  avatar->SetSprite(PlayerProfileGenerator::GetOwnProfile().Picture);
  for (int i = 0; i < static_cast<int>(slots.size()); ++i) {
    LeagueInfoSlot& slot = slots[static_cast<std::size_t>(i)];
    slot.playersPercentage->SetText(leagues.GetPlayersPercentage(i, explainsPercentages));
    SetUpSlot(slot, leagues.GetLeagueData(i), i - current);
  }
  const Rect& own = *slots[static_cast<std::size_t>(current)].area;
  for (const Ref<Rect>& mark : {highlightMask, avatarIndicator}) {
    if (mark) mark->SetPosition(own.Position());
  }
}

// The distance is the slot's index minus the player's: with him at 2, slot 1 gets -1 and an open
// chest, while slot 2 gets 0 and stands out.
void LeagueInfoPanel::SetUpSlot(LeagueInfoSlot& slot, const League& league, int distance) {
  slot.leagueName->SetText(league.NameInWords());
  slot.trophy->SetSprite(distance == 0 ? league.trophy + "!" : league.trophy);  // on gold it needs an edge
  slot.chest->SetSprite(league.ChestPicture(distance < 0));
  const Color light = Color::Hex(league.SlotLightColor()), dark = Color::Hex(league.SlotDarkColor());
  const std::pair<Ref<Picture>, Color> grounds[] = {
      {slot.RaysTrophy, light}, {slot.RaysChest, light}, {slot.slotLightBg, light}, {slot.slotDarkBg, dark}};
  for (const auto& [ground, color] : grounds) {
    if (!ground) continue;
    ground->SetTint(color);
  }
  if (slot.raysGroup) slot.raysGroup->SetActive(distance == 0);
  // A growth from an earlier call, running or still delayed, would otherwise enlarge a slot that
  // is no longer his. Starting from the remembered scale keeps a second call at 1.1 times the
  // original instead of 1.21.
  StopTweens(slot.area);
  if (!slot.originalScale) slot.originalScale = slot.area->Place().Scale();
  slot.area->Place().SetScale(*slot.originalScale);
  if (distance == 0) SetSlotSelected(slot, league);
}

void LeagueInfoPanel::SetSlotSelected(const LeagueInfoSlot& slot, const League& league) {
  if (slot.leaguesSumUpPanel) slot.leaguesSumUpPanel->SetUp(league);
  StretchTo(slot.area->Place(), *slot.originalScale * selectedScale, 0.5f)
      .Delay(0.5f)
      .Ease(Ease::OutBack)
      .Play(slot.area);
}

void LeaguesSumUpPanel::SetUp(const League& league) {
  // A league that names no stones leaves the picture as it was.
  if (gems && !league.gems.empty()) gems->SetSprite(league.gems);
}

}  // namespace game
