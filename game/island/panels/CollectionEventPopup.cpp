#include "game/island/panels/CollectionEventPopup.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/island/panels/EventCollectionBar.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {

static const SymbolCollectionData& Theme() { return SymbolCollectionEvent::Instance().GetCurrentSymbolEvent(); }

static Hue HueOf(const std::string& color) {
  const Color face = Color::Hex(color);
  const auto darker = [&](float part) { return Color{face.r * part, face.g * part, face.b * part}; };
  return {Mix(face, Color::White, 0.28f), face, darker(0.62f), darker(0.48f)};
}
Hue CollectionEventPopup::MainColors() { return HueOf(Theme().mainColor); }
Hue CollectionEventPopup::SecondColors() { return HueOf(Theme().secondColor); }

void CollectionEventPopup::OnCreated() {
  playButton->Clicked.Add(this, [this] { OnPlay(); });
  closeButton->Clicked.Add(this, [this] { OnClose(); });
}

void CollectionEventPopup::OnEnabled() {
  SymbolCollectionEvent::Instance().OnEventStarted.Add(this, &CollectionEventPopup::ShowEvent);
}
void CollectionEventPopup::OnDisabled() {
  SymbolCollectionEvent::Instance().OnEventStarted.Remove(this, &CollectionEventPopup::ShowEvent);
}

void CollectionEventPopup::Init(const std::vector<std::string>&) {
  ShowEvent();
  timerCoroutine_.Stop();
  timerCoroutine_ = StartRoutine(ShowTime());
}

void CollectionEventPopup::ShowEvent() {
  const SymbolCollectionData& theme = Theme();
  for (const Ref<Drawing>& part : colored) part->Repaint();
  TextStyle style = title->Style();
  style.outlineColor = style.dropColor = MainColors().outline;
  title->SetStyle(style);
  title->SetText(LocalizationManager::Capitals(
      LocalizationManager::GetStringOr("EVENT_" + LocalizationManager::Capitals(theme.iconAsString), theme.eventName)));
  const std::string symbol = "<sprite name=" + theme.iconAsString + ">";
  description->SetText(Description(symbol));
  bar->Init(false);

  std::vector<int> amounts;
  for (const PayTableItem& item : Economy::Current().symbolPayTable) amounts.push_back(item.amount);
  std::ranges::sort(amounts);
  const char* more[] = {"", "2", "3"};
  for (std::size_t i = 0; i < icons.size(); ++i) {
    icons[i]->SetSprite("icons/" + theme.iconAsString + more[i]);
    iconAmounts[i]->SetText(i < amounts.size() ? AmountText(amounts[i], symbol) : "");
  }
}

std::string CollectionEventPopup::AmountText(int symbols, const std::string& symbol) const {
  return Format("{} {}", symbols, symbol);
}

Routine CollectionEventPopup::ShowTime() {
  for (;;) {
    timerText->SetText(SymbolCollectionEvent::Instance().GetRemainingTime());
    co_await ForegroundSeconds(0.2);
  }
}

// ---- on the map ----

std::string PanelCollectionEventClassicPopupController::Description(const std::string& symbol) const {
  return LocalizationManager::GetString("EVENT_COLLECT", symbol);
}
std::string PanelCollectionEventClassicPopupController::AmountText(int symbols, const std::string&) const {
  return Format("= {}", symbols);
}
void PanelCollectionEventClassicPopupController::OnPlay() {
  OnClose();
  GSEvents::World().TriggerEvent("SYSTEM", "MASTER");
}
void PanelCollectionEventClassicPopupController::OnClose() {
  GSEvents::World().TriggerEvent("UI", "CLOSE", "PanelCollectionEventClassicPopup");
}

}  // namespace game
