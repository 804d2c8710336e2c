/*
 * Assembles the objects of the saga map, such as the pieces of a level, chests, sights and clouds,
 * from shared meshes and materials. AddPiece makes the parts that have a mesh, and the other
 * helpers add shadows, colours and animations to them. AddLevelPieces and AddChest build the
 * states of a thing side by side, hide those that do not apply at first and return references, so
 * that the caller can switch between them.
 */
#include "scenes/home/sagamap/MapPieces.h"

#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "scenes/home/sagamap/MapChests.h"
#include "scenes/home/sagamap/MapClouds.h"
#include "scenes/home/sagamap/MapIslands.h"
#include "scenes/home/sagamap/MapPath.h"
#include "scenes/home/sagamap/MapScenery.h"
#include "scenes/home/sagamap/MapSights.h"
#include "scenes/home/sagamap/MapTokens.h"
#include "scenes/home/sagamap/SagaMapTemplates.h"

namespace scenes {
using namespace base;
using namespace engine;

namespace {

GameObject& AddPiece(GameObject& parent, const char* name, Mesh& mesh, const Pose& place = {},
                     const char* material = "toy") {
  GameObject& piece = parent.AddChild(name, place);
  Renderer& renderer = piece.Add<Renderer>();
  renderer.SetMesh(mesh);
  renderer.SetMaterial(Material::Named(material));
  return piece;
}

void AddShadow(GameObject& thing, Mesh& mesh, Vec3 place = {}, Vec3 scale = {1, 1, 1}) {
  constexpr float awayFromSun = -50.4f;
  AddPiece(thing, "Shadow", mesh, {place, Rotation::Yaw(awayFromSun), scale}, "shadow");
}

Mesh& ChestShadow() { return ShadowMesh(0.6f, 0.8f); }

// Returns its argument, so that a piece can be hidden in the expression that makes it.
GameObject& Hidden(GameObject& object) {
  object.SetActive(false);
  return object;
}

GameObject& AddToken(GameObject& parent, const char* name, MapToken token, Vec3 place = {}) {
  const TokenLook look = LookOf(token);
  GameObject& object = parent.AddChild(name, {place});
  // Only X and Z are scaled, so wide tokens are no higher than narrow ones.
  GameObject& stone = AddPiece(object, "Stone", TokenMesh(), {.scale = {look.width, 1, look.width}});
  // The colours are set on this renderer alone, so that tokens can share a mesh and a material.
  Overrides& colors = stone.Get<Renderer>()->overrides;
  colors.SetColor("_Foot", Color::Hex(look.foot));
  colors.SetColor("_Top", Color::Hex(look.top));
  if (token == MapToken::Boss) AddPiece(object, "Thorns", ThornMesh());
  return object;
}

GameObject& AddPlatform(GameObject& level, const char* name, MapToken token, Vec3 place) {
  GameObject& platform = Hidden(AddToken(level, name, token, place));
  AddShadow(platform, ShadowMesh(1, 0.4f));
  return platform;
}

// A padlock that springs open and falls off.
Ref<Animator> AddOpeningPadlock(GameObject& level, Vec3 place) {
  GameObject& padlock = Hidden(AddPiece(level, "Opening padlock", PadlockMesh(), {place}));
  AnimatorStates states;
  // Takes no time, and undoes the scale of 0 that Opening ends with.
  states.Add("Closed", [](Animator& lock) { return lock.Place().ScaleTo(1, 0); });
  // Takes 0.16 + 0.28 = 0.44 seconds, after which the padlock is still active but has no size.
  states.Add("Opening", [](Animator& lock) {
    return Sequence()
        .Then(lock.Place().ScaleTo(1.35f, 0.16f).Ease(Ease::OutBack))
        .Then(lock.Place().ScaleTo(0, 0.28f).Ease(Ease::InBack));
  });
  states.OnTrigger("Unlock", "Opening");
  Animator& animator = padlock.Add<Animator>();
  animator.SetStates(states);
  return animator;
}

AnimatorStates LidStates(Ref<Transform> lid) {
  const auto turn = [lid](float degrees, float seconds) {
    // Captures copies, because the states call this after LidStates has returned.
    return [lid, degrees, seconds](Animator&) { return lid->TurnTo(Rotation::Euler(degrees, 0, 0), seconds); };
  };
  AnimatorStates states;
  states.Add("Closed", turn(0, 0));
  states.Add("Opened", turn(105, 0));
  states.Add("Opening", turn(105, 0.35f));
  states.OnTrigger("CloseChest", "Closed");
  states.OnTrigger("OpenedChest", "Opened");
  states.OnTrigger("OpeningChest", "Opening");
  return states;
}

Transform& AddLid(GameObject& chest, MapChest kind, float degrees = 0) {
  // The piece's origin is at the hinge, and LidStates turns the lid about it.
  return AddPiece(chest, "Lid", LidMesh(kind), {lidHinge, Rotation::Euler(degrees, 0, 0)}).Place();
}

}  // namespace

Material& AddMapSurroundings(GameObject& map) {
  MakeIslands();
  map.Add<MapScenery>();
  return Material::Named("water");
}

LevelPieces AddLevelPieces(GameObject& level) {
  LevelPieces pieces;
  // Stays active, unlike the other tokens of the level, which start hidden.
  pieces.selected = AddToken(level, "Selected", MapToken::Current);
  pieces.unlocked = Hidden(AddToken(level, "Unlocked", MapToken::Done));
  pieces.locked = Hidden(AddToken(level, "Locked", MapToken::Locked));
  // Shared by both padlocks, so the opening one appears exactly where the closed one was.
  constexpr Vec3 rim{0.60f, 0.05f, -0.58f};
  pieces.padlock = Hidden(AddPiece(level, "Padlock", PadlockMesh(), {rim}));
  pieces.openingPadlock = AddOpeningPadlock(level, rim);

  Particles& chosen = level.AddChild("Chosen", {{0, 0.4f, 0}, Rotation::Euler(-90, 0, 0)}).Add<Particles>();
  chosen.SetStyle({.picture = "star",
                   .colors = {Color::Hex("FFF3B0"), Color::White, Color::Hex("FFB13A")},
                   .size = 0.34f,
                   .endSize = 0.1f,
                   .speed = 4.5f,
                   .spread = 65,
                   .gravity = 9,
                   .lifetime = 0.6f,
                   .burst = 14});
  pieces.chosen = chosen;

  pieces.bonus = AddPlatform(level, "Bonus level", MapToken::Bonus, bonusBesideLevel);
  pieces.boss = AddPlatform(level, "Boss level", MapToken::Boss, bossBesideLevel);
  // Only an empty object at the chest's place; AddChest builds the contents under the parent it is
  // given.
  pieces.chest = Hidden(level.AddChild("Chest", {besideLevel}));
  GameObject& sights = level.AddChild("Sights");
  // Sights are added in the order of their numbers, so child i is sight i. They stand at the same
  // place as the chest, so showing two of them at once, or one with the chest, would make them
  // overlap.
  for (int i = 0; i < MapSight::count; ++i) Hidden(AddMapSight(sights, i)).Place().SetLocalPosition(besideLevel);
  pieces.sights = sights.Place();
  pieces.raceStart = Hidden(AddPiece(level, "Race start", RaceLineMesh(false), {{0, 0, 1.15f}}));
  pieces.raceFinish = Hidden(AddPiece(level, "Race finish", RaceLineMesh(true), {{0, 0, 1.15f}}));
  return pieces;
}

// Three chests stand in one place above a single shadow: the ball chest is shown, both coin chests
// are hidden. The animator sits on their common parent but turns only the ball chest's lid. The
// coin chests have fixed lids, since each of them is a state of its own.
ChestPieces AddChest(GameObject& place) {
  ChestPieces pieces;
  GameObject& chest = place.AddChild("Chest");
  AddShadow(chest, ChestShadow());
  GameObject& ball = AddPiece(chest, "Ball chest", ChestMesh(MapChest::Violet, false));
  pieces.lid = chest.Add<Animator>();
  pieces.lid->SetStates(LidStates(AddLid(ball, MapChest::Violet)));
  pieces.ball = ball;
  GameObject& closed = Hidden(AddPiece(chest, "Closed coin chest", ChestMesh(MapChest::Wood, false)));
  AddLid(closed, MapChest::Wood);
  pieces.closedCoins = closed;
  GameObject& opened = Hidden(AddPiece(chest, "Opened coin chest", ChestMesh(MapChest::Wood, true)));
  // The same angle as that of the opened ball chest in LidStates.
  AddLid(opened, MapChest::Wood, 105);
  pieces.openedCoins = opened;
  return pieces;
}

GameObject& AddMapSight(GameObject& parent, int sight) {
  GameObject& object = AddPiece(parent, "Sight", MapSight::Made(sight));
  // Longer than the chest's shadow, but with the same mesh to save a draw call.
  AddShadow(object, ChestShadow(), {0.15f, 0, 0.18f}, {1.32f, 1, 0.92f});
  return object;
}

// The mesh is about 4 wide, so a size of 0.5 gives a cloud about 2 wide.
GameObject& AddMapCloud(GameObject& parent, float size) {
  return AddPiece(parent, "Cloud", CloudMesh(), {.scale = {size, size, size}}, "cloud");
}

}  // namespace scenes
