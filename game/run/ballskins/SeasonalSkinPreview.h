#pragma once
#include <string>

#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {

// Shows a turning ball in a picture of the interface, with a turning glow behind it.
class SeasonalSkinPreview : public Component {
 public:
  // ---- set in the scene ----
  Ref<Picture> target;
  std::string picture = "turning ball";  // must be unique among visible previews
  Ref<Transform> flare;                  // may be null
  int textureSize = 512;                 // pixels
  float reach = 2;                       // units of the 3D scene that are visible to each side of the ball's middle
  float bobHeight = 0.25f;               // how far the ball moves up and down, in the same units
  float bobPeriod = 2.4f;                // seconds
  float spinSpeed = 40;                  // degrees per second
  float spinStart = 0;                   // degrees; 0 shows the face
  float flareSpeed = -15;

  void Show(const Template& model);  // an unset template shows nothing
  void Clear();
  void Render();  // draws the ball into `picture`; while the ball is shown, this happens by itself

 private:
  void OnDisabled() override { Clear(); }
  void OnFrame() override;
  void Lift(float height);

  Template skinPrefab_;
  double time_ = 0;  // since Show
  float turned_ = 0, lifted_ = 0;
};

}  // namespace game
