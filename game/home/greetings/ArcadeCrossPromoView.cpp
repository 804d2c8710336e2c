#include "game/home/greetings/ArcadeCrossPromoView.h"

#include "engine/platform/Device.h"
#include "engine/ui/Button.h"

namespace game {

void ArcadeCrossPromoView::OnInitialize() {
  playButton->Clicked.Add(this, [this] {
    Device::OpenUrl(urlToShow);
    RequestClose();
  });
  closeButton->Clicked.Add(this, [this] { RequestClose(); });
}

}  // namespace game
