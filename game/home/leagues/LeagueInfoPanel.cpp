#include "game/home/leagues/LeagueInfoPanel.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/home/leagues/LeagueLeaderboardView.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/parts/namesandphotos/PlayerProfile.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/flow/SceneLoader.h"

namespace game {

void LeagueInfoPanel::OnCreated() {
  for (const Ref<Button>& wayOut : {closeButton, infoTabCTA}) {
    if (!wayOut) continue;
    wayOut->Clicked.Add(this, [] {
      if (const auto scenes = Expected<SceneLoader>(); scenes && scenes->LeaveScreenForHome()) return;
      LeaguesManager::Instance()->CloseLeagueTab();
    });
  }
}

void LeagueInfoPanel::SetWaysOut(bool shown) {
  const bool calls = infoTabCTA && (Config<KWZLeagueConfig>().UseCTAInfoScreen || !infoTabAdapted);
  if (closeButton) closeButton->Object().SetActive(shown);
  if (infoTabCTA) infoTabCTA->Object().SetActive(calls && shown);
  if (infoTabAdapted) infoTabAdapted->SetActive(!calls && !(placeText && LeaguesManager::HasRank()));
}

void LeagueInfoPanel::Show(const LeaguesManager& leagues) { ShowAt(leagues, leagues.GetCurrentLeagueIndex(), true); }

void LeagueInfoPanel::ShowRankUp(const LeaguesManager& leagues) {
  ShowAt(leagues, std::max(leagues.GetCurrentLeagueIndex() - 1, 0), false);
  StartRoutine(Climb(leagues));
}

void LeagueInfoPanel::ShowAt(const LeaguesManager& leagues, int league, bool hasWaysOut) {
  StopRoutines();  // stops a running animation
  FinishTweens(this);
  SetWaysOut(hasWaysOut);
  ShowPercentage(leagues, league);
  StandAt(leagues, league);
}

Routine LeagueInfoPanel::Climb(Ref<const LeaguesManager> leagues) {
  constexpr float way = 1;
  const int current = leagues->GetCurrentLeagueIndex();
  const Vec2 place = slots.at(static_cast<std::size_t>(current)).area->Position();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);
  for (const Ref<Rect>& mark : {highlightMask, avatarIndicator}) {
    if (mark) mark->MoveTo(place, way).Ease(Ease::InBack).Play(this);
  }
  co_await Seconds(way);
  if (!leagues) co_return;
  SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
  StandAt(*leagues, current);
  DOTAnimateSequence(*leagues, current);
}

// Animates the new league's trophy and percentage.
void LeagueInfoPanel::DOTAnimateSequence(const LeaguesManager& leagues, int current) {
  const auto hop = [](Transform& place, float larger) {
    constexpr float half = 0.5f;
    const Vec3 placed = place.Scale();
    return Sequence()
        .Then(StretchTo(place, placed * larger, half).Ease(Ease::InQuad))
        .Then(StretchTo(place, placed, half).Ease(Ease::OutQuad));
  };
  hop(slots.at(static_cast<std::size_t>(current)).trophy->Place(), 1.125f).Play(this);
  if (!playersPercentageText) return;
  if (percentageComesFirst) ShowPercentage(leagues, current);
  hop(playersPercentageText->Place(), percentageScale)
      .Call([this, manager = Ref<const LeaguesManager>(leagues), current] {
        if (manager) ShowPercentage(*manager, current);
      })
      .Play(this);
}

void LeagueInfoPanel::ShowPercentage(const LeaguesManager& leagues, int league) {
  if (playersPercentageText) playersPercentageText->SetText(leagues.GetPlayersPercentage(league, true));
}

void LeagueInfoPanel::StandAt(const LeaguesManager& leagues, int current) {
  if (sky) sky->SetUpView(leagues.GetLeagueData());
  if (avatar) avatar->SetSprite(PlayerProfileGenerator::GetOwnProfile().Picture);
  SetText(placeText, LeaguesManager::HasRank() ? Format("#{}", leagues.GetCurrentRank()) : "");
  for (int i = 0; i < static_cast<int>(slots.size()); ++i) {
    LeagueInfoSlot& slot = slots[static_cast<std::size_t>(i)];
    slot.playersPercentage->SetText(leagues.GetPlayersPercentage(i, explainsPercentages));
    SetUpSlot(slot, leagues.GetLeagueData(i), i - current);
  }
  const Rect& own = *slots.at(static_cast<std::size_t>(current)).area;
  for (const Ref<Rect>& mark : {highlightMask, avatarIndicator}) {
    if (mark) mark->SetPosition(own.Position());
  }
}

void LeagueInfoPanel::SetUpSlot(LeagueInfoSlot& slot, const League& league, int distance) {
  slot.leagueName->SetText(league.NameInWords());
  slot.trophy->SetSprite(distance == 0 ? league.trophy + "!" : league.trophy);  // outlined on the golden background
  slot.chest->SetSprite(league.ChestPicture(distance < 0));
  const Color light = Color::Hex(league.SlotLightColor()), dark = Color::Hex(league.SlotDarkColor());
  const std::pair<Ref<Picture>, Color> grounds[] = {
      {slot.RaysTrophy, light}, {slot.RaysChest, light}, {slot.slotLightBg, light}, {slot.slotDarkBg, dark}};
  for (const auto& [ground, color] : grounds) {
    if (!ground) continue;
    ground->SetTint(color);
  }
  if (slot.raysGroup) slot.raysGroup->SetActive(distance == 0);
  StopTweens(slot.area);
  if (!slot.originalScale) slot.originalScale = slot.area->Place().Scale();
  slot.area->Place().SetScale(*slot.originalScale);
  if (distance == 0) SetSlotSelected(slot, league);
}

void LeagueInfoPanel::SetSlotSelected(const LeagueInfoSlot& slot, const League& league) {
  if (slot.leaguesSumUpPanel) slot.leaguesSumUpPanel->SetUp(league);
  StretchTo(slot.area->Place(), *slot.originalScale * selectedScale, 0.5f).Delay(0.5f).Play(slot.area);
  if (!slot.highlightBanner) return;
  slot.highlightBanner->MoveTo({slot.highlightBanner->Position().x, slot.area->Position().y}, 0.5f).Play(slot.area);
}

void LeaguesSumUpPanel::SetUp(const League& league) {
  if (gems && !league.gems.empty()) gems->SetSprite(league.gems);
}

}  // namespace game
