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
  Ref<Picture> image;
  Ref<Label> textTitle;
  Color lockedColor = Color::Black;  // of its picture
  Ref<GameObject> lockOff;           // the padlock of a locked one
  Ref<GameObject> lock;              // on one that was just unlocked; may be missing
  Ref<GameObject> defaultPicture;    // of all that are locked; without it, each shows its own one, dark
  Ref<GameObject> comingSoon, logo;  // in place of the island
  Ref<GameObject> title, line;       // the ground of the name; the way from the one before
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
