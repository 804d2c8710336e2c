// Which objects are told about a contact, and when.
#include "Stage.h"
#include "base/Log.h"

using namespace base;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
class ContactTest : public Stage {
 protected:
  // At rest on a ring, with all contacts reported.
  ContactTest() : ring(AddRing("Ring", 0, -45, 90)), ball(AddBall({fromAxis, radius + 0.1f, 0})) {
    Step(10);
    EXPECT_THAT(TakeCalls(ball), ElementsAre("begin Ring"));
    EXPECT_THAT(TakeCalls(*ring.Get<Toucher>()), ElementsAre("begin Ball"));
  }
  GameObject& ring;
  Body& ball;
};

TEST_F(ContactTest, EndsWhenAColliderIsDisabledMovedOrDestroyed) {
  const struct {
    const char* reason;
    std::function<void()> act;
    const char* end;
    std::function<void()> undo;
  } cases[] = {
      {"disabled", [&] { ring.Get<MeshCollider>()->SetEnabled(false); }, "end Ring",
       [&] { ring.Get<MeshCollider>()->SetEnabled(true); }},
      {"inactive", [&] { ring.SetActive(false); }, "end Ring", [&] { ring.SetActive(true); }},
      {"moved away", [&] { ring.Place().SetPosition({0, -9, 0}); }, "end Ring", [&] { ring.Place().SetPosition({}); }},
      {"ball moved", [&] { ball.Place().SetPosition({fromAxis, 9, 0}); }, "end Ring",
       [&] { ball.Place().SetPosition({fromAxis, radius, 0}); }},
      {"no collisions", [&] { ball.SetDetectsCollisions(false); }, "end Ring",
       [&] { ball.SetDetectsCollisions(true); }},
      {"ball's collider", [&] { ball.Get<Collider>()->SetEnabled(false); }, "end Ring",
       [&] { ball.Get<Collider>()->SetEnabled(true); }},
      {"destroyed", [&] { ring.Destroy(); }, "end none", [] {}},
  };
  for (const bool kinematic : {true, false}) {
    for (const auto& one : cases) {
      if (kinematic && std::string(one.reason) == "destroyed") continue;
      SCOPED_TRACE(testing::Message() << one.reason << (kinematic ? ", kinematic" : ""));
      const Vec3 place = ball.Place().Position();
      ball.SetKinematic(kinematic);
      Step(3);
      EXPECT_THAT(TakeCalls(ball), IsEmpty());
      one.act();
      Step();
      EXPECT_THAT(TakeCalls(ball), ElementsAre(one.end));
      one.undo();
      ball.Place().SetPosition(place);
      Step(3);
      EXPECT_EQ(TakeCalls(ball).size(), kinematic || !ring.IsActiveInScene() ? 0u : 1u);
      ball.SetKinematic(false);
      Step(3);
      TakeCalls(ball);
    }
  }
}

TEST_F(ContactTest, EachBounceIsReportedAsANewContact) {
  ball.Get<Toucher>()->bounce = 10;
  ball.SetVelocity({0, 10, 0});
  Step(40);
  const std::vector<std::string> calls = TakeCalls(ball);
  EXPECT_GE(calls.size(), 8u);
  for (std::size_t i = 0; i < calls.size(); ++i) EXPECT_EQ(calls[i], i % 2 ? "begin Ring" : "end Ring");
}

TEST_F(ContactTest, BeginsAgainWhenABodyIsNoLongerKinematic) {
  AddObject("Coin", ball.Place().Position()).Add<SphereCollider>().SetTrigger(true);
  ball.SetKinematic(true);
  Step(3);
  EXPECT_THAT(TakeCalls(ball), ElementsAre("enter Coin"));
  ball.SetKinematic(false);
  Step(3);
  EXPECT_THAT(TakeCalls(ball), ElementsAre("end Ring", "begin Ring"));
}

TEST_F(ContactTest, EndsForAKinematicBodyWhenTheOtherColliderIsDestroyed) {
  ball.SetKinematic(true);
  Step(3);
  ring.Destroy();
  Step();
  EXPECT_THAT(TakeCalls(ball), ElementsAre("end none"));
}

TEST_F(ContactTest, NeverBeginsForAKinematicBody) {
  ball.SetKinematic(true);
  AddRing("Wall", 4, 20, 5, 4);
  for (int i = 0; i < 20; ++i) {
    ball.Place().Orbit({}, Vec3::Up, 5);
    Step();
  }
  EXPECT_THAT(TakeCalls(ball), ElementsAre("end Ring"));
}

TEST_F(ContactTest, ThePieceUnderTheCentreIsReportedFirst) {
  ring.Destroy();
  for (const float aside : {0.005f, -0.005f}) {
    GameObject& left = AddRing("Left", 0, 0, 40);  // toward -Z
    GameObject& right = AddRing("Right", 0, -40, 40);
    ball.Place().SetPosition({fromAxis, 3, aside});
    ball.SetVelocity({0, -30, 0});
    Step();
    TakeCalls(ball);
    while (ball.Velocity().y < 0) Step();
    const std::vector<std::string> calls = TakeCalls(ball);
    ASSERT_EQ(calls.size(), 2u);
    EXPECT_EQ(calls[0], aside > 0 ? "begin Right" : "begin Left");
    EXPECT_EQ(calls[1], aside > 0 ? "begin Left" : "begin Right");
    for (GameObject* object : {&left, &right}) object->Destroy();
  }
}

TEST_F(ContactTest, ContactsOfAChildColliderAreReportedToTheBody) {
  ball.Get<Collider>()->Destroy();
  GameObject& foot = ball.Object().AddChild("Foot", {.position = {0, -0.5f, 0}});
  foot.Add<Toucher>();
  CapsuleCollider& shape = foot.Add<CapsuleCollider>();
  shape.SetSize(0.5f, 2);
  TakeCalls(ball);
  ball.Place().SetPosition({fromAxis, 4, 0});
  Step(30);
  EXPECT_THAT(TakeCalls(ball), ElementsAre("begin Ring"));
  EXPECT_THAT(TakeCalls(shape), ElementsAre("begin Ring"));
  EXPECT_NEAR(ball.Place().Position().y, 1.5f, 0.002f);
  EXPECT_EQ(shape.MovedBy(), Ref<Body>(ball));
}

TEST_F(ContactTest, CallbacksMayDisableAndDestroyColliders) {
  ring.Destroy();
  GameObject& left = AddRing("Left", 0, 0, 40);
  GameObject& right = AddRing("Right", 0, -40, 40);
  ball.Get<Toucher>()->then = [&](const std::string& call) {
    if (call == "begin Right") {  // breaks the whole ring
      right.Get<MeshCollider>()->SetEnabled(false);
      left.Destroy();
    }
    if (call == "end Right") ball.Object().Destroy();  // the collider whose contact is being reported
  };
  ball.Place().SetPosition({fromAxis, 3, 0.005f});
  TakeCalls(ball);
  Step(20);
  EXPECT_FALSE(First<Body>());
  EXPECT_THAT(TakeCalls(*right.Get<Toucher>()), ElementsAre("begin Ball", "end Ball"));
}

TEST_F(ContactTest, TriggersAreReportedToBothObjectsAndStopNoBody) {
  GameObject& coin = AddObject("Coin", {fromAxis, -6, 0});
  coin.Add<SphereCollider>().SetTrigger(true);
  Toucher& onCoin = coin.Add<Toucher>();
  GameObject& volume = AddObject("Volume");
  MeshCollider& box = volume.Add<MeshCollider>();
  box.SetMesh(RingMesh(90, 8));
  box.SetTrigger(true);
  volume.Place().SetPosition({0, -20, 0});
  volume.Place().SetRotation(Rotation::Yaw(-45));
  ring.Destroy();
  Step();
  TakeCalls(ball);
  for (const float speed : {10.0f, 300.0f}) {
    ball.Place().SetPosition({fromAxis, 3, 0});
    ball.SetVelocity({0, -speed, 0});
    while (ball.Place().Position().y > -40) Step();
    EXPECT_THAT(TakeCalls(ball), ElementsAre("enter Coin", "enter Volume"));
    EXPECT_THAT(onCoin.calls, ElementsAre("enter Ball"));
    onCoin.calls.clear();
  }
  ball.SetKinematic(true);
  ball.Place().SetPosition({fromAxis, -6, 1.2f});
  Step(3);
  EXPECT_THAT(TakeCalls(ball), ElementsAre("enter Coin"));
  ball.Place().SetPosition({-fromAxis, -6, 0});
  Step();
  ball.Place().Orbit({}, Vec3::Up, 170);
  Step();
  ball.Place().Orbit({}, Vec3::Up, 100);  // jumps beyond the coin
  Step();
  EXPECT_THAT(TakeCalls(ball), ElementsAre("enter Coin"));
}
}  // namespace
