#include "game/levels/rings/GamePlatformView.h"

#include "engine/scene/GameObject.h"
#include "game/levels/rings/GamePlatformItemView.h"
#include "game/levels/rings/PlatformGap.h"

namespace game {

void GamePlatformView::OnCreated() {
  platformItemList.clear();
  for (const Ref<GamePlatformItemView>& item : platformItems) {
    if (!item) continue;
    item->SetVersus(true);
    item->Object().SetActive(false);
  }
}

void GamePlatformView::OnPlatformItemHitted(GamePlatformItemView& source) {
  source.OnItemHitted.Remove(this, &GamePlatformView::OnPlatformItemHitted);
  std::erase(platformItemList, Ref<GamePlatformItemView>(source));
  OnItemHitted.Raise(source.Type);
  if (source.Type == GamePlatformItemType::Breakable) OnItemBreaks.Raise(*this, source);
}

void GamePlatformView::OnDestroyed() {
  for (const Ref<GamePlatformItemView>& item : platformItemList) {
    if (item) item->OnItemHitted.Remove(this, &GamePlatformView::OnPlatformItemHitted);
  }
  platformItemList.clear();
}

}  // namespace game
