#pragma once
#include "base/Curve.h"
#include "base/Routine.h"
#include "game/common/Game.h"

namespace game {
class SagaMapPlayerAvatar;
class WorldV3AbstractIndicatorView;
class WorldV3CountryView;

// The player's ball on the map of the world. It hops from country to country. Add it to the object that contains the
// ball: it moves this object.
class WorldV3PlayerSkinView : public Component {
 public:
  // ---- set in the scene ----
  Ref<SagaMapPlayerAvatar> skinInstance;    // may be null
  Ref<Transform> skinContainer;             // contains the ball; a hop squashes and rotates it
  Ref<WorldV3AbstractIndicatorView> crown;  // on the ball
  Ref<Sound> sound;
  Ref<Transform> shadow;  // may be null
  Curve shadowCurve;      // how much of its way the shadow has covered, by seconds since the start of the hop

  void SetEnabled(bool isEnabled);
  void SetCountry(const WorldV3CountryView& country);
  void SetCrownEnabled(bool isEnabled);
  // Starts the hop. The returned wait ends when the ball has landed, or starts another hop.
  Wait AnimateHopSkinTo(const WorldV3CountryView& next);
  Vec2 PlaceOnMap() const;

 private:
  void OnLateFrame() override;
  Vec3 PlaceAt(const WorldV3CountryView& country) const;
  void MoveCrown();
  void MoveShadow();

  Vec3 startPosition_, endPosition_;  // of the hop
  float progress_ = -1;               // seconds since the start of the hop; negative: no hop
};

}  // namespace game
