#pragma once
#include "base/Curve.h"
#include "base/Routine.h"
#include "game/Game.h"

namespace game {
class SagaMapPlayerAvatar;
class WorldV3AbstractIndicatorView;
class WorldV3CountryView;

// The player's ball on the map of the world, which hops from country to country. On the ball's place.
class WorldV3PlayerSkinView : public Component {
 public:
  // ---- placed by the author ----
  Ref<SagaMapPlayerAvatar> skinInstance;    // may be missing
  Ref<Transform> skinContainer;             // around the ball: it is squashed and spins
  Ref<WorldV3AbstractIndicatorView> crown;  // on it
  Ref<Sound> sound;
  Ref<Transform> shadow;  // below the ball; may be missing
  Curve shadowCurve;      // its way from country to country, by the seconds of the hop

  void SetEnabled(bool isEnabled);
  void SetCountry(const WorldV3CountryView& country);
  void SetCrownEnabled(bool isEnabled);
  Wait AnimateHopSkinTo(const WorldV3CountryView& next);  // until it has landed, or hops elsewhere
  Vec2 PlaceOnMap() const;

 private:
  void OnLateFrame() override;
  Vec3 PlaceAt(const WorldV3CountryView& country) const;
  void MoveCrown();
  void MoveShadow();

  Vec3 startPosition_, endPosition_;  // of the hop
  float progress_ = -1;               // its seconds; below 0: there is none
};

}  // namespace game
