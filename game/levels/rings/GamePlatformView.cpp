#include "game/levels/rings/GamePlatformView.h"

#include "engine/scene/GameObject.h"
#include "game/levels/rings/GamePlatformItemView.h"
#include "game/levels/rings/PlatformGap.h"
#include "game/tower/ball/mc.h"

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
  const Ref<mc> ball = mc::Instance();
  if (source.Type == GamePlatformItemType::Breakable && ball) {
    StartRoutine(ball->destroyLayerCoroutine(source.Object(), nullptr));
  }
}

void GamePlatformView::OnDestroyed() {
  for (const Ref<GamePlatformItemView>& item : platformItemList) {
    if (item) item->OnItemHitted.Remove(this, &GamePlatformView::OnPlatformItemHitted);
  }
  platformItemList.clear();
}

}  // namespace game
