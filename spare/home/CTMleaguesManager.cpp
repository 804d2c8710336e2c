/*
 * Fills a panel for a ladder of leagues and answers lookups by league number. Lookups pass through
 * CappedAt, so a number outside a list still gives an entry. The panel has two ways in:
 * UpdateLeaguesInfoPanel sets the final state at once, while AnimateLeaguesInfoPanel moves the
 * markers there and hands over to OnMarkerArrived by a timer.
 */
#include "spare/home/CTMleaguesManager.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"

namespace game {

template <class List>
static auto CappedAt(const List& list, int index) {
  using Entry = std::remove_cvref_t<decltype(list[0])>;
  // An empty list gives a default value, such as a null reference, so callers test references
  // before use. Otherwise, with 6 entries, -1 gives entry 0 and 9 gives entry 5.
  if (list.empty()) return Entry();
  return list[std::min(static_cast<std::size_t>(std::max(index, 0)), list.size() - 1)];
}

Color CTMleaguesManager::GetLeagueColor(int index) const { return CappedAt(LeaguesColors, index); }
std::string CTMleaguesManager::GetLeagueIcon(int index) const { return CappedAt(LeaguesIcons, index); }
std::string CTMleaguesManager::GetLeagueName(int index, bool withSuffix) {
  return std::string(CappedAt(LeaguesNames, index)) + (withSuffix ? " League" : "");
}

void CTMleaguesManager::ToggleLeaguesInfoPanel(bool active) {
  // Filled before it is shown, so the panel never appears with old content.
  if (active) UpdateLeaguesInfoPanel();
  if (LeaguesInfoPanel) LeaguesInfoPanel->SetActive(active);
}

// Shows the badges from `from` up to but not including `to`, and hides the others. An empty span
// such as 0 to 0 hides them all.
static void Show(const std::vector<Ref<GameObject>>& badges, int from, int to) {
  for (int i = 0; i < static_cast<int>(badges.size()); ++i) {
    const Ref<GameObject>& badge = badges[static_cast<std::size_t>(i)];
    if (badge) badge->SetActive(i >= from && i < to);
  }
}

void CTMleaguesManager::ShowPercentage(int league) {
  if (!PercentageText) return;
  PercentageText->SetText(Format(TOP_PLAYERS_DESCRIPTION_STRING, CappedAt(TopPlayersPercentages, league)));
}

void CTMleaguesManager::UpdateLeaguesInfoPanel() {
  ShowPercentage(0);
  Show(UnlockBadges, 1, LEAGUES_COUNT);
  Show(CheckBadges, 0, 0);
  for (const Ref<Transform>& marker : {HighlightIndicator, InfoAvatarIndicator}) {
    if (marker) marker->SetLocalPosition({});
  }
  if (InfoXPLevelText) InfoXPLevelText->SetText("10");
}

void CTMleaguesManager::AnimateLeaguesInfoPanel() {
  constexpr int league = 0;
  constexpr float way = 1;
  ShowPercentage(league);
  Show(UnlockBadges, league + 1, LEAGUES_COUNT);
  Show(CheckBadges, 0, league - 1);
  if (InfoXPLevelText) InfoXPLevelText->SetText("10");
  for (const Ref<Transform>& marker : {HighlightIndicator, InfoAvatarIndicator}) {
    if (!marker) continue;
    const Vec3 place = marker->LocalPosition();
    // Starts one step below the target: for league 0 from -196 to 0. Only the height changes, x
    // and z stay as placed.
    marker->SetLocalPosition({place.x, (league - 1) * AVATAR_INDICATOR_STEP, place.z});
    marker->MoveTo({place.x, league * AVATAR_INDICATOR_STEP, place.z}, way).Ease(Ease::InBack).Play(this);
  }
  CallAfter(this, Seconds(way), [this] { OnMarkerArrived(league); });
}

static Sequence Hop(Transform& place) {
  return Sequence()
      .Then(place.ScaleTo(1.125f, 0.5f).Ease(Ease::InQuad))
      .Then(place.ScaleTo(1, 0.5f).Ease(Ease::OutQuad));
}

void CTMleaguesManager::OnMarkerArrived(int league) {
  if (const Ref<GameObject> icon = CappedAt(LeagueIcons, league)) Hop(icon->Place()).Play(this);
  // Without this test, league 0 would ask for badge -1, which CappedAt turns into 0, and the
  // lowest league would be checked off.
  if (league > 0) {
    const Ref<GameObject> passed = CappedAt(CheckBadges, league - 1);
    if (passed) {
      passed->SetActive(true);
      passed->Place().SetScale(0);
      passed->Place().ScaleTo(1, 1).Play(this);
    }
  }
  if (PercentageText) Hop(PercentageText->Place()).Play(this);
  // Half a second is the first half of Hop, so the text changes while it is largest.
  CallAfter(this, Seconds(0.5), [this, league] { ShowPercentage(league); });
}

}  // namespace game
