#include "game/home/settings/SimplerPopupView.h"

#include <utility>

#include "engine/scene/GameObject.h"
#include "game/common/helpers/GamePause.h"
#include "game/home/settings/SettingsSimpler.h"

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
  Pause(true);
  settings->Open([this, request] { CompleteOpen(request); });
}

void SimplerPopupView::OnRelease(PopupCompletion) {
  Pause(false);
  if (settings) settings->Release();
  DORewind(decorations_);
}
void SimplerPopupView::OnDestroyed() { Pause(false); }  // may be destroyed while open

void SimplerPopupView::Pause(bool isOpen) {
  static int open = 0;  // one settings popup may be above another
  if (std::exchange(pauses_, isOpen) == isOpen) return;
  open += isOpen ? 1 : -1;
  open > 0 ? GamePause::Hold(GamePause::Reason::Settings) : GamePause::Release(GamePause::Reason::Settings);
}

}  // namespace game
