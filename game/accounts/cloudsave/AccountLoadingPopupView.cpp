#include "game/accounts/cloudsave/AccountLoadingPopupView.h"

#include <algorithm>

#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "game/accounts/cloudsave/AccountLoadingPopupData.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/parts/popups/PopupHandle.h"

namespace game {

void AccountLoadingPopupView::OnInitialize() {
  if (title) defaultTitle_ = title->Text();
  if (message) defaultMessage_ = message->Text();
}

void AccountLoadingPopupView::OnPrepare(const std::any& any) {
  const auto* data = std::any_cast<AccountLoadingPopupData>(&any);
  if (message) message->SetText(data && !data->Message.empty() ? data->Message : defaultMessage_);
  if (title) SetTitle(data && !data->Title.empty() ? data->Title : defaultTitle_);
  const bool isProgressShown = !data || data->ShowProgress;
  track->Place().Parent()->Object().SetActive(isProgressShown);
  if (isProgressShown) Sweep();
  if (!data) WaitForProgress();
}

void AccountLoadingPopupView::SetTitle(const std::string& text) {
  constexpr float edges = 190, narrowest = 400, widest = 820;
  title->SetText(text);
  if (!ribbon) return;
  ribbon->SetSize({std::clamp(title->TextSize().x + edges, narrowest, widest), ribbon->Size().y});
}

void AccountLoadingPopupView::Sweep() {
  const float reach = (track->Size().x + fill->Size().x) / 2;
  const float height = fill->Position().y;
  fill->SetPosition({-reach, height});
  fill->MoveTo({reach, height}, sweepDuration).Ease(Ease::InOutSine).Repeat(Tween::Forever).InRealTime().Play(this);
}

void AccountLoadingPopupView::WaitForProgress() {
  CloudSaveSync::Restored.Add(this, &AccountLoadingPopupView::OnRestored);
  CallAfter(this, ForegroundSeconds(timeoutSeconds), [this] { Handle()->Close(false); });
}
void AccountLoadingPopupView::OnRestored() { Handle()->Close(true); }

void AccountLoadingPopupView::OnRelease(PopupCompletion) {
  CloudSaveSync::Restored.Remove(this, &AccountLoadingPopupView::OnRestored);
  StopTweens(this);
}

}  // namespace game
