// A running level: 400 ring pieces, a bouncing ball that the finger flicks, rotating rings and flying splinters.
#include "Stage.h"
#include "engine/platform/CountMemory.h"

using namespace base;
using namespace engine;

namespace {
class Bouncer : public Component {
  void OnPhysicsStep() override {
    if (landed_) Get<Body>()->SetVelocity({0, 60, 0});
    landed_ = false;
  }
  void OnContactBegin(const Contact&) override { landed_ = true; }
  bool landed_ = false;
};

class SteadyTest : public Stage {
 protected:
  void Build() {
    for (int i = 0; i < 400; ++i) {
      const float height = -15 * static_cast<float>(i / 10);
      GameObject& piece = AddObject("Piece", {0, height, 0}, 30 * static_cast<float>(i % 10));
      piece.Add<MeshCollider>().SetMesh(RingMesh(30, i % 20 < 10 ? 0 : 1));
      if (i % 30 < 10) turning.push_back(&piece.Place());
    }
    for (int i = 0; i < 20; ++i) {
      Body& splinter = AddObject("Splinter").Add<Body>();
      splinter.SetVelocity({static_cast<float>(i), 30, 0});
      splinter.SetSpin({0, 0, 500});
    }
    ball = &AddObject("Ball", {fromAxis, 3, 0}).Add<Body>();
    ball->SetMovesSideways(false);
    ball->SetDamping(1.6f);
    ball->Object().Add<SphereCollider>().SetRadius(radius);
    ball->Object().Add<Bouncer>();
  }
  void Play(int steps) {
    for (int i = 0; i < steps; ++i) {
      for (Transform* place : turning) place->Turn(Vec3::Up, 2);
      ball->Place().Orbit({}, Vec3::Up, 8 * std::sin(static_cast<float>(i) * 0.05f));
      Step();
    }
  }
  std::vector<Transform*> turning;
  Body* ball = nullptr;
};

TEST_F(SteadyTest, AllocatesNothing) {
  Build();
  Play(300);
  const long long before = Stopwatch::allocations;
  Play(600);
  EXPECT_EQ(Stopwatch::allocations, before);
}

TEST_F(SteadyTest, RepeatsBitForBit) {
  std::vector<Vec3> places;
  for (int run = 0; run < 2; ++run) {
    Build();
    Play(1000);
    places.push_back(ball->Place().Position());
    Loop::Quit();
    turning.clear();
  }
  EXPECT_EQ(places[0], places[1]);
  EXPECT_LT(places[0].y, -15);
}
}  // namespace
