#include "game/ui/shell/SimplerPopupView.h"

#include "game/kits/GamePause.h"
#include "game/ui/shell/SettingsSimpler.h"

namespace game {

void SimplerPopupView::OnInitialize() { settings->Initialize(*this); }
void SimplerPopupView::OnPrepare(const std::any&) { settings->Prepare(); }

void SimplerPopupView::OnOpen(const std::shared_ptr<PopupHandle>& request) {
  GamePause::Hold(GamePause::Reason::Settings);
  settings->Open([this, request] { CompleteOpen(request); });
}

void SimplerPopupView::OnRelease(PopupCompletion) {
  GamePause::Release(GamePause::Reason::Settings);
  settings->Release();
}

}  // namespace game
