#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// A small picture of the country in a corner of the screen, over the banner. There is one.
class Minimap : public Component {
 public:
  inline static Ref<Minimap> Instance;

  // ---- placed by the author ----
  Ref<GameObject> mask;
  Ref<Picture> frameImg, rawImage;
  float offsetBanner = 0;  // its height over the banner; 82 on screens with a rounded lower edge

  void Initialize();  // shows it

 private:
  void OnCreated() override;
  void OnEnabled() override;
};

// The eye that sees the country for it.
class MinimapCamera : public SingletonMB<MinimapCamera> {
 public:
  void Enable();
  void Disable();
};

}  // namespace game
