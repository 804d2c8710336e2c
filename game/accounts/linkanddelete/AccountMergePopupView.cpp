#include "game/accounts/linkanddelete/AccountMergePopupView.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/platform/Device.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/accounts/linkanddelete/AccountDeleteConfirmPopupView.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {
using server::AccountConflictChoice;

void AccountMergePopupView::OnInitialize() {
  keepCurrentButton->Clicked.Add(this, [this] { Choose(AccountConflictChoice::KeepCurrentAccount, incomingLoss_); });
  useIncomingButton->Clicked.Add(this,
                                 [this] { Choose(AccountConflictChoice::SwitchToIncomingAccount, currentLoss_); });
  for (const Ref<Button>& button : {closeButton, backgroundButton}) {
    button->Clicked.Add(this, [this] { Choose(AccountConflictChoice::Abort, ""); });
  }
}

void AccountMergePopupView::Choose(AccountConflictChoice choice, const std::string& loss) {
  const std::shared_ptr<PopupHandle> choosing = Handle();
  if (loss.empty()) return choosing->Close(choice);
  const auto question = GamePopupRequests::Push(AccountDeleteConfirmPopupView::ReplacePopupId, loss);
  if (!question) return;
  question->Completed.Add([choosing, choice](PopupHandle& answered) {
    const bool* yes = std::any_cast<bool>(&answered.Result);
    if (yes && *yes) choosing->Close(choice);
  });
}

// Returns the question's text for progress that would be deleted, or "" if the chosen progress is as far.
static std::string LossOf(int level, int chosenLevel, const char* text) {
  if (level < 1) return LocalizationManager::GetString("ACCOUNT_REPLACE_UNKNOWN");
  return level > chosenLevel ? LocalizationManager::GetString(text, Format("{}", level)) : "";
}

// Returns the date as people in the player's country write it. Of all English speakers, only Americans begin with the
// month.
static std::string ShortDate(Date date) {
  static constexpr std::pair<std::string_view, const char*> patterns[] = {
      {" en en_US fil ", "{1}/{2}/{0}"},
      {" de ru tr pl uk cs sk da nb no fi ro bg hr sr sl et lv fr_CH it_CH ", "{2:02}.{1:02}.{0}"},
      {" es el th ", "{2}/{1}/{0}"},
      {" nl ", "{2}-{1}-{0}"},
      {" sv lt fr_CA en_CA ", "{0}-{1:02}-{2:02}"},
      {" hu ", "{0}. {1:02}. {2:02}."},
      {" ja ", "{0}/{1:02}/{2:02}"},
      {" zh ", "{0}/{1}/{2}"},
      {" ko ", "{0}. {1}. {2}."},
  };
  const auto find = [](const std::string& place) {
    const auto isHere = [&](const auto& one) { return one.first.find(" " + place + " ") != std::string::npos; };
    return std::ranges::find_if(patterns, isHere);
  };
  const std::string place = Device::Language(), language = place.substr(0, place.find('_'));
  auto found = find(place);
  if (found == std::end(patterns) && language != "en") found = find(language);
  return Format(found == std::end(patterns) ? "{2:02}/{1:02}/{0}" : found->second, date.Year(), date.Month(),
                date.Day());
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
  currentLoss_ = data.DeletesCurrent ? LossOf(current, incoming, "ACCOUNT_REPLACE_HERE") : "";
  incomingLoss_ = data.DeletesIncoming ? LossOf(incoming, current, "ACCOUNT_REPLACE_TEXT") : "";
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
