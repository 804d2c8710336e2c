// Rings that react to the ball and to buttons.
#include "engine/physics/Collider.h"
#include "game/common/config/TowerConfigs.h"
#include "game/levels/rings/GamePlatformItemView.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/run/obstacles/ButtonSwitchTrigger.h"
#include "game/run/obstacles/GroupBreakTrigger.h"
#include "game/run/obstacles/PlatformCracked.h"
#include "game/run/obstacles/PlatformGlassReaction.h"
#include "game/run/obstacles/PlatformMovementReaction.h"
#include "game/run/obstacles/PlatformSwitchReaction.h"
#include "game/run/tower/Base.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {
using testing::ElementsAre;

class ReactionTest : public BallTest {
 protected:
  static Ref<Transform> AddPart(const char* name) { return AddObject(name).Place(); }
  static PlatformSwitchReaction& AddReaction(const std::function<void(PlatformSwitchReaction&)>& author) {
    GameObject& object = AddObject("Reaction");
    object.SetActive(false);
    PlatformSwitchReaction& reaction = object.Add<PlatformSwitchReaction>();
    author(reaction);
    object.SetActive(true);
    return reaction;
  }
  // Makes the object a trigger, and moves the ball into it.
  static void FlyInto(GameObject& object) {
    SphereCollider& volume = object.Add<SphereCollider>();
    volume.SetRadius(3);
    volume.SetTrigger(true);
    AddBall([](mc& ball) { ball.Object().Add<SphereCollider>(); });
    Run(0.05);
  }
};

TEST_F(ReactionTest, AButtonTurnsPartsThereAndBack) {
  const Ref<Transform> part = AddPart("Part"), reversed = AddPart("Reversed");
  PlatformSwitchReaction& reaction = AddReaction([&](PlatformSwitchReaction& authored) {
    authored.reactivePart = {part};
    authored.reactivePartReversed = {reversed};
    authored.movementType = PlatformSwitchReaction::MovementType::Rotate;
    authored.distance = 40;
  });
  reaction.ButtonChange(ButtonState::On);
  Run(0.5);
  EXPECT_NEAR(part->LocalRotation().ToEuler().y, 40, 0.01);
  EXPECT_NEAR(reversed->LocalRotation().ToEuler().y, 320, 0.01);
  reaction.ButtonChange(ButtonState::Off);
  reaction.SetEnabled(false);
  EXPECT_NEAR(std::remainder(part->LocalRotation().ToEuler().y, 360.0f), 0, 0.01)
      << "a disabled reaction must finish its turn at once";
}

TEST_F(ReactionTest, AButtonMovesDownAndUpWithEachTouch) {
  GameObject& ring = AddObject("Ring", {.scale = {2, 2, 2}});
  ring.Add<PlatformSwitchReaction>();
  GameObject& place = ring.AddChild("Place");
  ButtonSwitchTrigger& trigger = place.Add<ButtonSwitchTrigger>();
  const Ref<Transform> button = AddPart("Button");
  button->SetParent(ring.Place(), Transform::Keep::World);
  trigger.button = button;
  FlyInto(place);
  Run(0.4);
  EXPECT_NEAR(button->Position().y, -45, 0.001) << "the way of the button must not depend on the size of the ring";
  EXPECT_EQ(trigger.buttonState, ButtonState::On);
  mc::Instance()->Place().SetPosition({0, 50, 0});
  Run(0.1);
  mc::Instance()->Place().SetPosition({});
  Run(0.4);
  EXPECT_NEAR(button->Position().y, 0, 0.001);
  EXPECT_EQ(trigger.buttonState, ButtonState::Off);
}

TEST_F(ReactionTest, ABallInFeverBreaksCrackedGroundAndGlass) {
  PlatformCracked& ground = AddObject("Ground").Add<PlatformCracked>();
  const MeshCollider& surface = ground.Object().Add<MeshCollider>();
  GameObject& glass = AddObject("Glass");
  const MeshCollider& pane = glass.Add<MeshCollider>();
  glass.Add<PlatformGlassReaction>();
  GameObject& around = glass.AddChild("Around");
  around.Add<PlatformCrackedReactionTrigger>().platformCrackedGroupManager = ground;
  around.Add<PlatformGlassReactionTrigger>();
  FlyInto(around);
  mc& ball = *mc::Instance();
  const auto comeAgain = [&] {
    ball.Place().SetPosition({0, 50, 0});
    Run(0.1);
    ball.Place().SetPosition({});
    Run(0.05);
  };
  EXPECT_TRUE(surface.IsEnabled() && pane.IsEnabled());
  ball.isInFever = true;
  comeAgain();
  EXPECT_TRUE(surface.IsEnabled() && pane.IsEnabled()) << "the fever of a pick-up must break nothing";
  ball.onFever = true;
  comeAgain();
  EXPECT_FALSE(surface.IsEnabled() || pane.IsEnabled());
}

TEST_F(ReactionTest, NoShardStaysInTheAirWhenTheRingOfTheGlassBreaks) {
  PlatformDestructConfig tuning;
  tuning.Duration = 0.3f;
  const ConfigOverride quick(tuning);
  mc& ball = AddBall();
  for (const bool isCracked : {false, true}) {
    GameObject& ring = AddObject("Ring");
    ring.Add<GamePlatformView>();
    const Ref<GameObject> pane = ring.AddChild("Glass"), shard = pane->AddChild("Shard");
    PlatformGlassReaction& glass = pane->Add<PlatformGlassReaction>();
    if (isCracked) {
      PlatformCracked& ground = ring.Add<PlatformCracked>();
      ground.platformGlassReaction = {glass};
      ground.BreakCrackedPart(true);
    } else {
      glass.BreakGlass(true);
      ball.ForceDestroyVisual(ring, nullptr);
    }
    Run(0.5);
    EXPECT_LT(shard->Place().Position().y, -1);
    Run(0.7);
    EXPECT_FALSE(pane || shard) << isCracked;
  }
}

TEST_F(ReactionTest, ABrokenSinkingRingDoesNotEndTheCombo) {
  mc& ball = AddBall();
  for (const bool isBroken : {true, false}) {
    GameObject& ring = AddObject("Ring");
    ring.Add<GamePlatformView>().isBroken = isBroken;
    PlatformMovementReaction& movement = ring.Add<PlatformMovementReaction>();
    movement.steps = 1;
    ball.scoreInRow = 5;
    movement.Triggered(Direction::Right);
    Run(0.2);
    EXPECT_EQ(ball.scoreInRow, isBroken ? 5 : 0);
  }
}

TEST_F(ReactionTest, PartsCanTurnByMoreThanHalfOfTheRing) {
  const Ref<Transform> part = AddPart("Part");
  PlatformSwitchReaction& reaction = AddReaction([&](PlatformSwitchReaction& authored) {
    authored.reactivePart = {part};
    authored.movementType = PlatformSwitchReaction::MovementType::Rotate;
    authored.distance = 300;
  });
  reaction.ButtonChange(ButtonState::On);
  float turned = 0;
  for (int i = 0; i < 50; ++i) {
    const float before = part->LocalRotation().ToEuler().y;
    Run(0.01);
    turned += std::remainder(part->LocalRotation().ToEuler().y - before, 360.0f);
  }
  EXPECT_NEAR(turned, 300, 0.1);
}

TEST_F(ReactionTest, AButtonScalesPartsInBothDirections) {
  const Ref<Transform> part = AddPart("Part");
  PlatformSwitchReaction& reaction = AddReaction([&](PlatformSwitchReaction& authored) {
    authored.reactivePart = {part};
    authored.distance = 0.5f;
    authored.startDirection = Direction::Right;
  });
  reaction.ButtonChange(ButtonState::On);
  Run(0.5);
  EXPECT_EQ(part->Scale(), Vec3(0.5f, 0.5f, 1));
  reaction.ButtonChange(ButtonState::Off);
  Run(0.5);
  EXPECT_EQ(part->Scale(), Vec3(1, 1, 1));

  reaction.direction = Direction::Left;
  reaction.ButtonChange(ButtonState::On);
  Run(0.5);
  EXPECT_NEAR(part->Scale().x, 1.5, 0.001);
  reaction.SetEnabled(false);
  reaction.SetEnabled(true);
  EXPECT_EQ(part->Scale(), Vec3(1, 1, 1));
  reaction.ButtonChange(ButtonState::On);
  Run(0.5);
  EXPECT_NEAR(part->Scale().x, 0.5, 0.001) << "the part must be scaled in the original direction again";
}

TEST_F(ReactionTest, AutomaticPartsGrowAndShrinkRepeatedly) {
  const Ref<Transform> part = AddPart("Part");
  PlatformSwitchReaction& reaction = AddReaction([&](PlatformSwitchReaction& authored) {
    authored.reactivePart = {part};
    authored.distance = 2;
    authored.automatic = true;
  });
  Run(0.1);
  reaction.SetEnabled(false);
  reaction.SetEnabled(true);  // starts again, without a second movement at the same time
  Run(1);
  EXPECT_EQ(part->Scale(), Vec3(3, 3, 1));
  Run(1);
  EXPECT_EQ(part->Scale(), Vec3(1, 1, 1));
  Run(1);
  EXPECT_EQ(part->Scale(), Vec3(3, 3, 1));
}

TEST_F(ReactionTest, AutomaticallyTurningPartsKeepTheirSize) {
  const Ref<Transform> reversed = AddPart("Reversed");
  AddReaction([&](PlatformSwitchReaction& authored) {
    authored.reactivePartReversed = {reversed};
    authored.movementType = PlatformSwitchReaction::MovementType::Rotate;
    authored.automatic = true;
  });
  Run(1);
  EXPECT_EQ(reversed->Scale(), Vec3(1, 1, 1));
  EXPECT_NEAR(reversed->LocalRotation().ToEuler().y, 315, 0.01);
}

TEST_F(ReactionTest, ARingHidesItsPlacedItemsAndReactsToAddedOnes) {
  GameObject& object = AddObject("Ring");
  object.SetActive(false);
  GameObject &instead = object.AddChild("Instead"), &drawn = object.AddChild("Item");
  instead.SetActive(false);
  GamePlatformItemView& item = drawn.Add<GamePlatformItemView>();
  item.Versus = {instead, nullptr};
  GamePlatformView& ring = object.Add<GamePlatformView>();
  ring.platformItems = {nullptr, item};
  object.SetActive(true);
  EXPECT_TRUE(instead.IsActive());
  EXPECT_FALSE(drawn.IsActive());

  const Ref<GamePlatformItemView> added = AddObject("Added").Add<GamePlatformItemView>();
  added->Type = GamePlatformItemType::Breakable;
  added->OnItemHitted.Add(&ring, &GamePlatformView::OnPlatformItemHitted);
  ring.platformItemList = {added};
  std::vector<GamePlatformItemType> hits;
  ring.OnItemHitted.Add(&ring, [&](GamePlatformItemType type) { hits.push_back(type); });
  FlyInto(added->Object());
  added->OnItemHitted.Raise(*added);
  EXPECT_THAT(hits, ElementsAre(GamePlatformItemType::Breakable)) << "once";
  EXPECT_THAT(ring.platformItemList, ElementsAre());
  Run(2);
  EXPECT_FALSE(added->Object().IsActive()) << "the added item must break";
}

TEST_F(ReactionTest, AGroupOfRingsBreaksOneAfterAnother) {
  Base& tower = AddObject("Tower").Add<Base>();
  Run(0.02);
  Base::SetCurrentLevel(2);
  const auto addRing = [&](const char* name) {
    GameObject& ring = AddObject(name, {.position = {0, -30, 0}});
    ring.Add<GamePlatformView>();
    return Ref<GameObject>(ring);
  };
  const Ref<GameObject> first = addRing("First"), top = addRing("Top"), middle = addRing("Middle"),
                        bottom = addRing("Bottom"), last = addRing("Last");
  tower.platforms = {first, top, last};
  GameObject& object = AddObject("Trigger");
  object.Add<GroupBreakTrigger>().platforms = {top, middle, bottom};
  FlyInto(object);
  EXPECT_THAT(tower.platforms, ElementsAre(first, top, middle, bottom, last));
  const mc& ball = *mc::Instance();
  EXPECT_EQ(ball.scoreInRow, 1 + 3 * 3);
  EXPECT_TRUE(ball.onFever);
  EXPECT_EQ(ball.currentPlatformId, 1);
  Run(0.16);
  EXPECT_EQ(ball.currentPlatformId, 2);
  Run(2);
  EXPECT_EQ(ball.currentPlatformId, 3);
  EXPECT_FALSE(top->IsActive() || middle->IsActive() || bottom->IsActive());
  EXPECT_TRUE(first->IsActive() && last->IsActive());
  Base::SetCurrentLevel(0);
}

TEST_F(ReactionTest, AGroupOutsideTheTowersListBreaksToo) {
  Base& tower = AddObject("Tower").Add<Base>();
  Run(0.02);
  const Ref<GameObject> counted = AddObject("Counted", {.position = {0, -30, 0}}), apart = AddObject("Apart");
  tower.platforms = {counted};
  GameObject& object = AddObject("Trigger");
  object.Add<GroupBreakTrigger>().platforms = {apart};
  FlyInto(object);
  Run(2);
  EXPECT_FALSE(apart->IsActive());
  EXPECT_EQ(mc::Instance()->currentPlatformId, 0);
}

}  // namespace
}  // namespace game
