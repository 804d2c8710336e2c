#include "game/island/buildings/SagaItem.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Objects.h"

namespace game {

void SagaItem::OnCreated() { button->Clicked.Add(this, &SagaItem::OnTouch); }

void SagaItem::SetData(int island, const std::string& name, const std::string& sprite, bool isLocked, bool isFinal) {
  StopTweens(container);
  StopTweens(image);
  container->SetScale(1);
  index = island;
  textTitle->SetText(name);
  textTitle->Object().SetActive(!isFinal);
  image->Object().SetActive(!isFinal && !(isLocked && defaultPicture));
  image->SetSprite(sprite);
  image->SetTint(isLocked ? lockedColor : Color::White);
  title->SetActive(!isFinal && !isLocked);
  line->SetActive(!isFinal);
  lockOff->SetActive(isLocked);
  Show(lock, false);
  Show(defaultPicture, isLocked || isFinal);
  comingSoon->SetActive(isFinal);
  logo->SetActive(isFinal);
}

void SagaItem::Lock(const std::string& sprite) {
  StopTweens(image);
  lockOff->SetActive(true);
  Show(lock, false);
  Show(defaultPicture, false);
  image->Object().SetActive(true);
  image->SetSprite(sprite);
  image->SetTint(lockedColor);
}

void SagaItem::Unlock(const std::string& sprite) {
  Lock(sprite);
  lockOff->SetActive(false);
  Show(lock, true);
  title->SetActive(true);
  image->ColorTo(Color::White, 0.55f).Play(this);
}

void SagaItem::OnTouch() {
  StopTweens(container);
  container->SetScale(1);
  container->ScaleTo(1.2f, 0.3f).Shake(10).Play(this);
}

}  // namespace game
