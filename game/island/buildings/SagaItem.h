#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// A row in the list of islands. Locked islands are dark. The top row announces further islands.
class SagaItem : public Component {
 public:
  // ---- set in the scene ----
  Ref<Transform> container;
  Ref<Picture> image;
  Ref<Label> textTitle;
  Color lockedColor = Color::Black;  // of its picture
  Ref<GameObject> lockOff;           // padlock of a locked island
  Ref<GameObject> lock;              // padlock that opens on a new island; may be null
  Ref<GameObject> defaultPicture;    // shared picture of locked islands; null: uses the island's own picture, darkened
  Ref<GameObject> comingSoon, logo;  // replace the island in the top row
  Ref<GameObject> title, line;       // background of the name; line from the previous island
  Ref<Button> button;

  int index = -1;

  void SetData(int island, const std::string& name, const std::string& sprite, bool isLocked, bool isFinal);
  void Unlock(const std::string& sprite);
  void Lock(const std::string& sprite);
  void OnTouch();

 private:
  void OnCreated() override;
};

}  // namespace game
