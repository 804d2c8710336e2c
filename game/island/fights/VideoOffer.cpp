#include "game/island/fights/VideoOffer.h"

#include "base/Text.h"
#include "engine/tween/Tween.h"
#include "game/island/SystemEventHandler.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/widgets/Parts.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void VideoOffer::OnCreated() {
  WhenClicked(button, *this, &VideoOffer::OnWatchRVClick);
  WhenClicked(refuseButton, *this, &VideoOffer::OnRefuseClick);
}

void VideoOffer::Init(const std::vector<std::string>&) {
  StopTweens(this);  // stops the tweens of an interrupted offer
  isOpen_ = true;
  isWatching_ = false;
  if (!IsCanOpen()) return Finish(false);
  SetInteractable(button, true);
  Show(refuseButton, false);
  CallAfter(this, RealSeconds(2), [this] { Show(refuseButton, true); });
  CountDown();
}

// Continues while the panel is hidden, since the fight waits for an answer.
void VideoOffer::CountDown() {
  const auto show = [this](double left) {
    SetText(countdownText, Format("{:.0f}", left));
    SetFill(countdown, static_cast<float>(left) / countdownTimer);
  };
  Sequence steps;
  steps.Then(Change(countdownTimer, 0, countdownTimer, show).Ease(Ease::Linear));
  steps.Call([this] { OnRefuseClick(); });
  steps.Play(this).ShowNow();
}

void VideoOffer::OnWatchRVClick() {
  if (!isOpen_ || isWatching_) return;
  isWatching_ = true;
  SetInteractable(button, false);
  Show(refuseButton, false);
  StopTweens(this);
  SystemEventHandler::PlayRVAD(Placement(), [offer = Ref<VideoOffer>(*this)](bool isWatched) {
    if (!offer) return;
    if (isWatched) offer->SetSeen();
    offer->Finish(isWatched);
  });
}

void VideoOffer::OnRefuseClick() { Finish(false); }
void VideoOffer::OnBackKey() {
  if (refuseButton && refuseButton->Object().IsActive()) OnRefuseClick();
}

void VideoOffer::Finish(bool isWatched) {
  if (!isOpen_) return;
  isOpen_ = false;
  StopTweens(this);
  Answer(isWatched);
  GSEvents::Tower().TriggerEvent("UI", "CLOSE", Object().Name());
}

// ---- attack ----

bool PanelAttackRVController::IsCanOpen() const {
  GSEvents::Tower().TriggerEvent("SYSTEM", "CHECK_REMOTE_CONFIG", "ATTACK_RV_ENABLED");
  return sdk::MorvikTevla::IsRewardedVideoAvailable() && PlayerInfo::Instance().IsAttackRVAvailable();
}
void PanelAttackRVController::SetSeen() const { PlayerInfo::Instance().SetAttackRVSeen(); }
void PanelAttackRVController::Answer(bool isWatched) const {
  GSEvents::Tower().TriggerEvent("BASE", "RV_DONE", isWatched ? "true" : "false");
}

// ---- steal ----

bool PanelStealRVController::IsCanOpen() const {
  GSEvents::Tower().TriggerEvent("SYSTEM", "CHECK_REMOTE_CONFIG", "STEAL_RV_ENABLED");
  return sdk::MorvikTevla::IsRewardedVideoAvailable() && PlayerInfo::Instance().IsStealRVAvailable();
}
void PanelStealRVController::SetSeen() const { PlayerInfo::Instance().SetStealRVSeen(); }
void PanelStealRVController::Answer(bool isWatched) const {
  GSEvents::Tower().TriggerEvent("UI", "SET_DATA_TO",
                                 isWatched ? "PanelSteal|RV_DONE|true" : "PanelSteal|RV_DONE|false");
}

}  // namespace game
