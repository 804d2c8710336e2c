#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
struct WorldV3CountryModel;

// What stands on the map of the world: part of the interface, but it stays over its country, and shrinks with the
// distance.
class WorldV3AbstractIndicatorView : public Component {
 public:
  const WorldV3CountryModel* CountryModel = nullptr;

  // ---- placed by the author ----
  Vec2 place;                     // on the map
  float height = 2;               // over it
  Vec2 offset;                    // on the canvas, so that indicators do not cover each other
  float size = 1, smallest = 0;   // it vanishes when it is smaller
  float least = 0;                // it does not shrink further
  float land = 0;                 // how far its country reaches: it vanishes when it covers more than that; 0: never
  Ref<GameObject> leader;         // to its place, when it stands beside it
  std::vector<Ref<Rect>> panels;  // it vanishes where one of these would cover it
  float raised = 0;               // so far above its place is what counts there

  Vec3 InWorld() const { return {place.x, place.y, -height}; }
  Vec2 OnCanvas() const;  // its place, without the offset
  void SetVisible(bool isVisible, bool instantly, float delay = 0);
  bool IsVisible() const { return isVisible_; }
  void UpdateScale();  // when the eye or it itself has changed

 protected:
  virtual float GetScale() const;  // 0: it is not seen
  float highlightScale_ = 1;       // above 1 it is seen on small countries, too
  int LateOrder() const override;
  void OnLateFrame() override;

 private:
  bool FitsItsLand(float scale) const;
  bool IsCovered(float scale) const;
  int CountPanels() const;

  float visibilityScale_ = 1;  // while it pops up or away
  bool isVisible_ = true;
  std::uint32_t view_ = 0;  // as it was last shown
  float shown_ = -1;
  int panelsShown_ = 0;
  Vec3 shownPlace_;
  Vec2 shownOffset_, screen_;
};

}  // namespace game
