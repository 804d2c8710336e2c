#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
struct WorldV3CountryModel;

// A mark on the map of the world. It is drawn by the interface, follows a place on the map, and shrinks with the
// camera's distance.
class WorldV3AbstractIndicatorView : public Component {
 public:
  const WorldV3CountryModel* CountryModel = nullptr;

  // ---- set in the scene ----
  Vec2 place;                     // on the map
  float height = 2;               // above the map
  Vec2 offset;                    // on the canvas, so that marks do not overlap
  float size = 1, smallest = 0;   // `smallest`: the mark is hidden below this size
  float least = 0;                // the mark does not shrink below this size
  float land = 0;                 // size of the country; a mark that is larger than its country is hidden; 0: no limit
  Ref<GameObject> leader;         // line to the place, for a mark beside it
  std::vector<Ref<Rect>> panels;  // the mark is hidden where one of these would cover it
  float raised = 0;               // on the canvas: how far the middle of the mark's picture is above the place

  Vec3 InWorld() const { return {place.x, place.y, -height}; }
  Vec2 OnCanvas() const;  // position without the offset
  void SetVisible(bool isVisible, bool instantly, float delay = 0);
  bool IsVisible() const { return isVisible_; }
  void UpdateScale();  // the mark calls this itself when it has moved or the camera has; call it after other changes

 protected:
  virtual float GetScale() const;  // 0: hidden
  float highlightScale_ = 1;       // above 1, the mark is visible on small countries, too
  int LateOrder() const override;
  void OnLateFrame() override;

 private:
  bool FitsItsLand(float scale) const;
  bool IsCovered(float scale) const;
  int CountPanels() const;

  float visibilityScale_ = 1;  // while appearing or disappearing
  bool isVisible_ = true;
  std::uint32_t view_ = 0;  // Transform::Version of the camera at the last update
  float shown_ = -1;
  int panelsShown_ = 0;
  Vec3 shownPlace_;
  Vec2 shownOffset_, screen_;
};

}  // namespace game
