/*
 * Shows a list of rewards and holds it until the player, or a timer during automatic play,
 * collects it. SetData turns the text arguments into pairs of type and amount, prepares the button
 * and the timer, and hands the pairs to SetRewards, which stores and displays them. OnCollectClick
 * empties that store, sends one "COLLECT_ITEM" for each pair, closes the panel and lets the run
 * continue.
 */
#include "game/island/panels/PanelSymbolRewardsController.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"

namespace game {
using RewardType = DiskLuckReward::RewardType;

void SymbolRewardElement::SetData(const std::string& sprite, const std::string& words) {
  icon->SetSprite(sprite);
  text->SetText(words);
}

void PanelSymbolRewardsController::OnEnabled() {
  collectButton->Clicked.Add(this, &PanelSymbolRewardsController::OnCollectClick);
}
void PanelSymbolRewardsController::OnDisabled() {
  collectButton->Clicked.Remove(this, &PanelSymbolRewardsController::OnCollectClick);
}

void PanelSymbolRewardsController::SetData(const std::vector<std::string>& arguments) {
  std::string all = "All symbol rewards ";
  for (const std::string& argument : arguments) all += argument + "|";
  LogInfo("{}", all);
  std::vector<Reward> rewards;
  // Reads two arguments at a time; a last one without a partner is ignored.
  for (std::size_t i = 0; i + 1 < arguments.size(); i += 2) {
    RewardType type = RewardType::CASH;
    // The quotes turn the bare name into a JSON string, the form that FromJsonValue reads.
    if (!FromJsonValue("\"" + arguments[i] + "\"", type)) continue;  // FromJsonValue logs the error
    const int amount = GSEvents::WholeNumber(arguments[i + 1]);
    const auto same = std::ranges::find(rewards, type, &Reward::first);
    // Adds up equal types, so that each type takes one element: "CASH", 100, "ENERGY", 5, "CASH",
    // 50 becomes CASH 150 and ENERGY 5.
    same == rewards.end() ? void(rewards.emplace_back(type, amount)) : void(same->second += amount);
  }
  if (rewards.empty() && arguments.size() > 1) return;  // all types were unknown
  collectButton->SetInteractable(false);
  collectButton->Place().SetScale(0);  // hidden while it is disabled
  CallAfter(this, RealSeconds(0.4), [this] {
    collectButton->SetInteractable(true);
    collectButton->Place().ScaleTo(1, 0.25f).Ease(Ease::OutBack).Play(*collectButton);
  });
  // A timer left from an earlier call would collect the new rewards too soon.
  byItself_.Stop();
  constexpr double toRead = 2.5;
  if (PlayerInfo::Instance().IsAutoPlayRequested) {
    // The button is fully grown after 0.4 + 0.25 = 0.65 seconds, so the player can still tap it
    // before this timer ends.
    byItself_ = CallAfter(this, RealSeconds(toRead), [this] { OnCollectClick(); });
  }
  SetRewards(rewards);
}

void PanelSymbolRewardsController::SetRewards(const std::vector<Reward>& rewards) {
  // The upper limit also keeps the index in OnCollectClick within `elements`. A rejected list
  // leaves `rewards_` as it was.
  if (rewards.empty() || rewards.size() > elements.size()) return LogError("Invalid rewards count");
  rewards_ = rewards;
  for (std::size_t i = 0; i < elements.size(); ++i) {
    elements[i]->Object().SetActive(i < rewards.size());
    if (i >= rewards.size()) continue;
    const auto& [type, amount] = rewards[i];
    elements[i]->SetData(SymbolCollectionEvent::Instance().GetRewardSprite(type),
                         amount == 0 ? "" : Format("{}", amount));
  }
}

void PanelSymbolRewardsController::OnCollectClick() {
  // After a tap, the timer must not collect a second time.
  byItself_.Stop();
  GSEvents& events = GSEvents::Tower();
  // Takes the rewards out before any event is sent, so another call finds none left to hand out.
  const std::vector<Reward> rewards = std::exchange(rewards_, {});
  for (std::size_t i = 0; i < rewards.size(); ++i) {
    const Vec2 from = elements[i]->Get<Rect>()->Center();
    events.TriggerEvent(
        "UI", "COLLECT_ITEM",
        Format("{}|{}|{};{};0|true|true|true", NameOf(rewards[i].first), rewards[i].second, from.x, from.y));
  }
  events.TriggerEvent("UI", "CLOSE", "PanelSymbolRewards");
  events.TriggerEvent("CORE", "MODE", "ingame_resume_symbol_collect");
}

}  // namespace game
