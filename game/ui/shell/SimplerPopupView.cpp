#include "game/ui/shell/SimplerPopupView.h"

#include "engine/scene/GameObject.h"
#include "game/kits/GamePause.h"
#include "game/ui/shell/SettingsSimpler.h"

namespace game {

void SimplerPopupView::OnInitialize() {
  if (settings) settings->Initialize(*this);
  decorations_ = Object().FindAllBelow<TweenAnimation>();
}
void SimplerPopupView::OnPrepare(const std::any&) {
  if (settings) settings->Prepare();
}

void SimplerPopupView::OnOpen(const std::shared_ptr<PopupHandle>& request) {
  RestartInRealTime(decorations_);
  if (!settings) return CompleteOpen(request);
  GamePause::Hold(GamePause::Reason::Settings);
  settings->Open([this, request] { CompleteOpen(request); });
}

void SimplerPopupView::OnRelease(PopupCompletion) {
  GamePause::Release(GamePause::Reason::Settings);
  if (settings) settings->Release();
  DORewind(decorations_);
}
void SimplerPopupView::OnDestroyed() { GamePause::Release(GamePause::Reason::Settings); }  // also while they are open

}  // namespace game
