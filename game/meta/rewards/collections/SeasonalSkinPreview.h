#pragma once
#include <string>

#include "engine/scene/Template.h"
#include "game/Game.h"

namespace game {

// A ball that turns and bobs in a picture of the interface, with a glow that turns behind it.
class SeasonalSkinPreview : public Component {
 public:
  // ---- placed by the author ----
  Ref<Picture> target;
  std::string picture = "turning ball";  // another name for each place that may be seen beside others
  Ref<Transform> flare;                  // may be none
  int textureSize = 512;                 // pixels
  float reach = 2;                       // what the picture shows to each side of the ball's middle
  float bobHeight = 0.25f;               // in the measure of the ball
  float bobPeriod = 2.4f;                // seconds
  float spinSpeed = 40;                  // degrees a second
  float spinStart = 0;                   // degrees; its face is at 0
  float flareSpeed = -15;

  void Show(const Template& model);  // none: nothing
  void Clear();
  void Render();  // the ball as it stands now

 private:
  void OnDisabled() override { Clear(); }
  void OnFrame() override;
  void Lift(float height);

  Template skinPrefab_;
  double time_ = 0;  // since it is shown
  float turned_ = 0, lifted_ = 0;
};

}  // namespace game
