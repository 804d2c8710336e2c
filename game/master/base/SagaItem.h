#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// An island in the list of all islands; locked ones are dark. The last one is still to come.
class SagaItem : public Component {
 public:
  // ---- placed by the author ----
  Ref<Transform> container;
  Ref<Picture> _image;
  Ref<Label> _textTitle;
  Ref<GameObject> _lock, _comingSoon, _title, _line;  // the name; the way from the one before
  Ref<Button> _button;

  int index = -1;

  void SetData(int island, const std::string& name, const std::string& sprite, bool isLocked, bool isFinal);
  void Unlock();
  void OnTouch();

 private:
  void OnCreated() override;
};

}  // namespace game
