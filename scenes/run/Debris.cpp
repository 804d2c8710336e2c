#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/run/tower/RingDebris.h"
#include "scenes/run/RunTemplates.h"

namespace scenes {
using namespace game;

constexpr float ringReach = 11;

void AddDebris(Scene& scene) {
  RingDebris& debris = scene.AddObject("Debris").Add<RingDebris>();
  debris.style = {.passedFactor = 0.5f, .smashUpSpeed = 24, .clearsView = true};
  const Pose upward{.rotation = Rotation::Euler(-90, 0, 0)};
  Particles& sparks = debris.Object().AddChild("Sparks", upward).Add<Particles>();
  // The sparks fall with the ball; otherwise they would leave the screen at once.
  sparks.SetStyle({.picture = "disc",
                   .endColor = Color::Hex("FFB13A00"),
                   .colors = {Color::Hex("FFF3B0"), Color::Hex("FFC93A"), Color::Hex("FF9A2E")},
                   .size = 0.75f,
                   .endSize = 0.5f,
                   .speed = 46,
                   .spread = 180,
                   .radius = ringReach,
                   .gravity = 170,
                   .lifetime = 0.5f,
                   .burst = 40,
                   .streak = 0.035f});
  Particles& stars = sparks.Object().AddChild("Stars").Add<Particles>();
  stars.SetStyle({.picture = "spark",
                  .color = Color::White,
                  .endColor = Color::White.WithAlpha(0),
                  .size = 5,
                  .endSize = 0.8f,
                  .speed = 16,
                  .spread = 180,
                  .radius = ringReach,
                  .gravity = 150,
                  .lifetime = 0.5f,
                  .burst = 7,
                  .turns = false});
  debris.sparks = sparks;
}

}  // namespace scenes
