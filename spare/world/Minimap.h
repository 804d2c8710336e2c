#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// A small picture of the country in a corner of the screen, above the banner. A single instance.
class Minimap : public Component {
 public:
  static Ref<Minimap> Instance() { return instance_; }

  // ---- set in the scene ----
  Ref<GameObject> mask;
  Ref<Picture> frameImg, rawImage;
  float offsetBanner = 0;  // Y position, which leaves room for the banner; 82 on screens with a notch

  void Initialize();  // shows it

 private:
  void OnCreated() override;
  void OnEnabled() override;

  inline static Ref<Minimap> instance_;
};

// The camera of the minimap.
class MinimapCamera : public SingletonMB<MinimapCamera> {
 public:
  void Enable();
  void Disable();
};

}  // namespace game
