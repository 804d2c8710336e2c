#include "game/master/base/SagaItem.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

static const Color dark = Color::Hex("6F5AC8");  // never black

void SagaItem::OnCreated() { _button->Clicked.Add(this, &SagaItem::OnTouch); }

void SagaItem::SetData(int island, const std::string& name, const std::string& sprite, bool isLocked, bool isFinal) {
  StopTweens(container);
  StopTweens(_image);
  container->SetScale(1);
  index = island;
  _textTitle->SetText(name);
  _image->Object().SetActive(!isFinal);
  if (!sprite.empty()) _image->SetSprite(sprite);
  _image->SetColor(isLocked ? dark : Color::White);
  _title->SetActive(!isFinal);
  _line->SetActive(island > 0);
  _lock->SetActive(isLocked && !isFinal);
  _comingSoon->SetActive(isFinal);
}

void SagaItem::Unlock() {
  _lock->SetActive(false);
  _image->SetColor(dark);
  _image->ColorTo(Color::White, 0.55f).Play(this);
}

void SagaItem::OnTouch() {
  StopTweens(container);
  container->SetScale(1);
  container->ScaleTo(1.1f, 0.3f).Shake(10).Play(this);
}

}  // namespace game
