#include <numbers>

#include "engine/input/Pointer.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/common/config/Config.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/helpers/Orders.h"
#include "game/home/sagamap/SagaMapCameraController.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "scenes/home/sagamap/MapButtons.h"
#include "scenes/home/sagamap/MapPath.h"
#include "scenes/home/sagamap/SagaMapTemplates.h"

namespace scenes {
using namespace game;

namespace {
// Height of `MapLens::point` above the path. At this height, levels pass the point at the distance that the map
// expects.
constexpr float height = 1.25f;
constexpr float pitch = 47;        // tilt of the camera in degrees, downwards
constexpr float distance = 33.5f;  // distance from the camera to the ground in the middle of the screen
constexpr float width = 12.98f;    // visible width of the map on a narrow screen, at the middle of the screen
constexpr float narrowScreen = 9.0f / 16;
constexpr float sway = 0.12f;  // how far the view follows the path to the sides

constexpr float degree = std::numbers::pi_v<float> / 180;

// Keeps `point` above the path, the camera behind `point`, and the touched place of the map under the finger, on every
// screen.
class MapLens : public Component {
 public:
  Ref<SagaMapCameraController> point;

 private:
  void OnFrame() override {
    const Vec2 screen = Window::Size();
    const float banner = NavBarCanvasSwitcher::CurrentNavigationBarOffset;
    if (screen != screen_ || banner != banner_) Fit(screen, banner);
    if (Pointer::IsHeld() && !Config<SagaMapScrollConfig>().isEnabled) StickTo(Pointer::Position().y);
  }

  void Fit(Vec2 screen, float banner) {
    screen_ = screen;
    banner_ = banner;
    // Wide screens show more at the sides, with everything a little larger than on narrow screens.
    const float aspect = screen.x / screen.y, shown = width * std::pow(std::max(aspect / narrowScreen, 1.0f), 0.6f);
    half_ = shown / aspect / 2 / distance;
    Get<Camera>()->SetFieldOfView(2 * std::atan(half_) / degree);
    // The player's level is well above PLAY.
    constexpr float purses = 150, above = 0.27f;  // a share of the free height between purses and PLAY
    const float canvas = Canvas::ScreenSize().y, play = playButtonTop + banner, free = canvas - play - purses;
    Vec3 own = Place().LocalPosition();
    own.z = -GroundAt((play + free * above) / canvas);
    Place().SetLocalPosition(own);
  }
  // The distance ahead of the camera at which the ground appears at this share of the screen's height.
  float GroundAt(float part) const {
    return (Place().LocalPosition().y + height) / std::tan(pitch * degree + std::atan((1 - 2 * part) * half_));
  }
  // Keeps the touched place under the finger.
  void StickTo(float pixel) {
    const float part = pixel / screen_.y,
                unitsPerPixel = (GroundAt(part + 0.01f) - GroundAt(part)) / (0.01f * screen_.y);
    point->touchSensitivity = unitsPerPixel * 10 / point->touchDeceleration;
  }

  int LateOrder() const override { return LateMove::Camera; }
  void OnLateFrame() override {
    const float z = point->Place().Position().z, x = PathAt(z / levelSpacing).x;
    if (x == x_) return;
    x_ = x;
    Vec3 place = point->Place().Position();
    place.x = x;
    point->Place().SetPosition(place);
    Vec3 own = Place().LocalPosition();
    own.x = x * (sway - 1);
    Place().SetLocalPosition(own);
  }

  Vec2 screen_;
  float banner_ = 0;  // height of a banner, which moves the bar and PLAY up
  float half_ = 0;    // half the visible height at distance 1
  float x_ = 1e9f;
};
}  // namespace

SagaMapCameraController& AddMapCamera(GameObject& map) {
  GameObject& object = map.AddChild("Map camera", {.position = {0, height, 0}});
  SagaMapCameraController& point = object.Add<SagaMapCameraController>();
  point.touchDeceleration = 0.945f;
  point.moveVelocityClamp = {-2.4f, 2.4f};
  point.sweetSpotRange = {1.2f, 1.255f};  // almost above the level, from either side
  point.viewRange = {-9, 21.01f};         // ten levels, and the space between them
  point.autoMoveSpeed = 0.28f;            // slow enough for the ball
  point.viewMargin = 6.6f;                // small enough for the map to scroll back to the first level
  const Vec3 above{0, distance * std::sin(pitch * degree) - height, 0};
  GameObject& eye = object.AddChild("Main Camera", {.position = above, .rotation = Rotation::Euler(pitch, 0, 0)});
  eye.Add<Camera>();
  eye.Add<MapLens>().point = point;
  return point;
}

}  // namespace scenes
