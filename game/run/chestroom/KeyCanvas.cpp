#include "game/run/chestroom/KeyCanvas.h"

#include "engine/scene/GameObject.h"
#include "game/common/helpers/Expected.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"

namespace game {

void KeyCanvas::OnCreated() {
  root->SetActive(false);
  if (const Ref<ChestRoomKeysManager> keys = Expected<ChestRoomKeysManager>()) {
    keys->onKeyCollected.Add(this, &KeyCanvas::ShowKeys);
  }
}

void KeyCanvas::ShowKeys() {
  const auto count = static_cast<std::size_t>(ChestRoomKeysManager::Instance()->CurrentKeys());
  for (std::size_t i = 0; i < disabledKeys.size(); ++i) disabledKeys[i]->SetActive(i >= count);
  for (std::size_t i = 0; i < enableKeys.size(); ++i) enableKeys[i]->SetActive(i < count);
  root->SetActive(true);
  hiding_.Stop();
  hiding_ = CallAfter(this, Seconds(3), [this] { Hide(); });
}

void KeyCanvas::Hide() {
  hiding_.Stop();
  root->SetActive(false);
}

}  // namespace game
