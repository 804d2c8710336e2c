#include "game/accounts/profile/AccountMergePopupView.h"

#include "base/Text.h"
#include "engine/platform/Device.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/accounts/profile/AccountMergePrompt.h"
#include "game/texts/LocalizationManager.h"
#include "game/ui/popups/PopupHandle.h"

namespace game {
using server::AccountConflictChoice;

void AccountMergePopupView::OnInitialize() {
  ChooseWith(keepCurrentButton, AccountConflictChoice::KeepCurrentAccount);
  ChooseWith(useIncomingButton, AccountConflictChoice::SwitchToIncomingAccount);
  ChooseWith(closeButton, AccountConflictChoice::Abort);
  ChooseWith(backgroundButton, AccountConflictChoice::Abort);
}
void AccountMergePopupView::ChooseWith(const Ref<Button>& button, AccountConflictChoice choice) {
  button->Clicked.Add(this, [this, choice] { Handle()->Close(choice); });
}

// As people in the player's country write it: of those who speak English only Americans begin with the month.
static std::string ShortDate(Date date) {
  static const std::map<std::string, const char*> patterns = {
      {"en", "{1}/{2}/{0}"},         {"ja", "{0}/{1:02}/{2:02}"}, {"zh", "{0}/{1}/{2}"},
      {"ko", "{0}. {1}. {2}."},      {"de", "{2:02}.{1:02}.{0}"}, {"ru", "{2:02}.{1:02}.{0}"},
      {"tr", "{2}.{1:02}.{0}"},      {"pl", "{2:02}.{1:02}.{0}"}, {"nl", "{2}-{1}-{0}"},
      {"sv", "{0}-{1:02}-{2:02}"},   {"uk", "{2:02}.{1:02}.{0}"}, {"fr_CA", "{0}-{1:02}-{2:02}"},
      {"en_CA", "{0}-{1:02}-{2:02}"}};
  const std::string place = Device::Language(), language = place.substr(0, 2);
  auto found = patterns.find(place);
  const bool isMonthFirst = language != "en" || place == "en" || place == "en_US";
  if (found == patterns.end() && isMonthFirst) found = patterns.find(language);
  return Format(found == patterns.end() ? "{2:02}/{1:02}/{0}" : found->second, date.Year(), date.Month(), date.Day());
}

static void ShowGlow(const Ref<Picture>& glow, bool shown) {
  if (glow) glow->Object().SetActive(shown);
  if (!glow || !shown) return;
  glow->Place().SetScale(1);
  const Tween grow = glow->Place().ScaleTo(1.12f, 0.9f).Ease(Ease::InOutSine);
  grow.BackAndForth(Tween::Forever).InRealTime().Play(glow);
}

void AccountMergePopupView::OnPrepare(const std::any& given) {
  const auto* known = std::any_cast<AccountMergePopupData>(&given);
  const AccountMergePopupData data = known ? *known : AccountMergePopupData();
  const int current = data.CurrentLevel, incoming = data.IncomingLevel;
  currentLevelText->SetText(current < 1 ? "?" : Format("{}", current));
  incomingLevelText->SetText(incoming < 1 ? "?" : Format("{}", incoming));
  incomingLastPlayedText->Object().SetActive(data.IncomingLastPlayed.has_value());
  if (data.IncomingLastPlayed) {
    const std::string date = ShortDate(data.IncomingLastPlayed->ToLocal());
    incomingLastPlayedText->SetText(LocalizationManager::GetString("ACCOUNT_LAST_PLAYED", date));
  }
  const bool areKnown = current > 0 && incoming > 0;
  ShowGlow(currentGlow, areKnown && current > incoming);
  ShowGlow(incomingGlow, areKnown && incoming > current);
  float delay = 0.08f;
  for (const Ref<Rect>& target : popTargets) {
    if (target) SpringUp(target->Place(), 0.35f, 0.6f).Delay(delay).InRealTime().Play(this);
    delay += 0.08f;
  }
}

void AccountMergePopupView::OnRelease(PopupCompletion) {
  StopTweens(this);
  for (const Ref<Picture>& glow : {currentGlow, incomingGlow}) StopTweens(glow);
  for (const Ref<Rect>& target : popTargets) {
    if (target) target->Place().SetScale(1);
  }
}

}  // namespace game
