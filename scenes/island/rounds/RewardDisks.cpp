// The disks on which the ball lands at the end of a tower.
#include <numbers>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/island/rounds/Disk.h"
#include "game/island/rounds/FinalDiskSkill.h"
#include "game/island/rounds/WheelLights.h"
#include "game/run/finish/DiskSkillLabel.h"
#include "game/run/finish/FinalDiskLuck.h"
#include "scenes/island/IslandTemplates.h"
#include "scenes/island/rounds/StickerObjects.h"
#include "scenes/run/Segments.h"

namespace scenes {
using namespace game;
using RewardType = DiskLuckReward::RewardType;

namespace {
// Height of the upper face of a disk whose middle lies at zero.
constexpr float top = ringThickness / 2;

// ---- the rim ----

struct Corner {  // a corner of an outline that is turned round the Y axis; outlines are listed from bottom to top
  // Height is measured along the axis and radius away from it. The order decides which way the
  // surface faces.
  float radius, height;
  const char* color;
};

// Turns an outline round a vertical axis through `middle` and appends the surface to the mesh. The
// mesh must already have its first part, and several outlines can follow one another in it.
void AddTurned(Mesh& mesh, std::span<const Corner> outline, Vec3 middle, int sides) {
  const auto normalOf = [&](std::size_t i) {
    // The normal stands on the line between the two neighbours; at either end the corner itself
    // replaces the missing one. For a wall that rises from height -1 to 1 at the same radius this
    // gives (2, 0), which points outwards. Listed from top to bottom it would point inwards.
    const Corner &before = outline[i == 0 ? 0 : i - 1], &after = outline[std::min(i + 1, outline.size() - 1)];
    return Vec3{after.height - before.height, before.radius - after.radius, 0}.Normalized();
  };
  // Indices count from here, so that the collar doesn't refer to vertices of the rim.
  const int first = static_cast<int>(mesh.vertices.size());
  for (std::size_t i = 0; i < outline.size(); ++i) {
    const Vec3 normal = normalOf(i);
    // One vertex more than there are sides: the last lies on the first and closes the circle, so
    // no index has to wrap round.
    for (int side = 0; side <= sides; ++side) {
      const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(side) / static_cast<float>(sides);
      const float x = std::cos(angle), z = std::sin(angle);
      mesh.vertices.push_back({middle + Vec3{x * outline[i].radius, outline[i].height, z * outline[i].radius},
                               {x * normal.x, normal.y, z * normal.x},
                               {},
                               Color::Hex(outline[i].color)});
    }
  }
  const int columns = sides + 1;
  for (int row = 0; row + 1 < static_cast<int>(outline.size()); ++row) {
    for (int side = 0; side < sides; ++side) {
      const int corner = first + row * columns + side;
      // Two triangles for each field between neighbouring corners and sides. With 72 sides a row
      // has 73 vertices, so the first field of a mesh gives 0, 73, 74 and 0, 74, 1.
      for (const int next : {0, columns, columns + 1, 0, columns + 1, 1}) mesh.parts[0].push_back(corner + next);
    }
  }
}

// The raised edge round the slots, and the collar round the trunk.
Mesh& MakeRim() {
  constexpr const char *gold = "FFE06A", *pale = "FFFFFF", *deep = "E8B04A";  // multiplied with the rim's colour
  // Goes out along the underside, up the outer wall, over the top and down inside to where it
  // began. Colours blend between corners, so the pairs only 0.01 apart, at -1.1 and 0.84, make
  // sharp edges for the pale band.
  constexpr Corner rim[] = {{13.3f, -3.7f, deep},                             // covers a slot that sinks when hit
                            {13.6f, -3.7f, deep},  {13.85f, -3.5f, deep}, {13.95f, -3.2f, deep}, {13.95f, -1.9f, deep},
                            {14.1f, -1.9f, gold},  {14.4f, -1.7f, gold},  {14.5f, -1.4f, gold},  {14.5f, -1.1f, gold},
                            {14.5f, -1.09f, pale}, {14.5f, 0.84f, pale},  {14.5f, 0.85f, gold},  {14.5f, 1.4f, gold},
                            {14.4f, 1.75f, gold},  {14.2f, 1.92f, gold},  {13.75f, 1.92f, gold}, {13.55f, 1.75f, gold},
                            {13.45f, 1.4f, gold},  {13.3f, -3.7f, gold}};
  constexpr Corner collar[] = {
      {5.6f, 1.2f, gold}, {5.75f, 1.5f, gold}, {5.6f, 1.85f, gold}, {5.3f, 2, gold}, {4.9f, 1.9f, gold}};
  Mesh& mesh = Mesh::Create("Wheel rim");
  mesh.parts.resize(1);
  AddTurned(mesh, rim, {}, 72);
  AddTurned(mesh, collar, {}, 40);
  mesh.Upload();
  return mesh;
}

// Counts both sets of lamps together. It must be even, since MakeBulbs makes half of them.
constexpr int bulbs = 20;

// Light bulbs at every other place.
Mesh& MakeBulbs() {
  constexpr float radius = 0.46f;
  std::array<Corner, 6> half;
  for (std::size_t i = 0; i < half.size(); ++i) {
    // Runs from about -39 degrees at i = 0 to 90 degrees at i = 5, so the bulb narrows below its
    // widest point and closes at the top. There the radius is set to zero outright, as the cosine
    // of a rounded right angle is not exactly zero.
    const float angle = (static_cast<float>(i) / 5 - 0.3f) * std::numbers::pi_v<float> / 1.4f;
    half[i] = {i == 5 ? 0 : radius * std::cos(angle), radius * std::sin(angle), "FFFFFF"};
  }
  Mesh& mesh = Mesh::Create("Wheel bulbs");
  mesh.parts.resize(1);
  for (int i = 0; i < bulbs / 2; ++i) {
    // Ten places 36 degrees apart, on the middle of the rim's top, which reaches from 13.75 to
    // 14.2.
    const Vec3 place = Rotation::Yaw(360.0f * static_cast<float>(i) / (bulbs / 2)) * Vec3{13.97f, 2, 0};
    AddTurned(mesh, half, place, 8);
  }
  mesh.Upload();
  return mesh;
}

Renderer& AddLook(GameObject& object, Mesh& mesh, const char* material) {
  Renderer& look = object.Add<Renderer>();
  look.SetMesh(mesh);
  look.SetMaterial(Material::Named(material));
  return look;
}

// Both meshes are built once and shared by the two kinds of disk. The rim and lamps hang on the
// disk and not on its wheel, so they don't turn with the slots. The skill disk passes no wheel for
// the lights.
void AddRim(GameObject& disk, Ref<FinalDiskLuck> wheel) {
  static Mesh& rim = MakeRim();
  static Mesh& lamps = MakeBulbs();
  // The colours are set for this renderer alone, so the "gold" material stays unchanged for other
  // users.
  Overrides& colours = AddLook(disk.AddChild("Rim"), rim, "gold").overrides;
  colours.SetColor("_MidColor", Color::Hex("FFE58C"));
  colours.SetColor("_ColorMain", InShade(Color::Hex("FFE58C"), Color::Hex("9A5FD0")));
  WheelLights& lights = disk.Add<WheelLights>();
  lights.wheel = wheel;
  // The second set is the same mesh turned by 18 degrees, half the distance between its bulbs, and
  // so fills the gaps of the first. With two renderers the lights can switch neighbouring bulbs in
  // turn.
  lights.bulbs = {AddLook(disk.AddChild("Bulbs"), lamps, "solid"),
                  AddLook(disk.AddChild("Bulbs", {.rotation = Rotation::Yaw(360.0f / bulbs)}), lamps, "solid")};
}

// ---- content of the slots ----

void BuildLabel(GameObject& object) {
  constexpr float size = 6.2f, outside = 1.2f;  // farther out than the label's own place
  object.Place().SetLocalPosition({0, top + 0.62f, 0});
  DiskSkillLabel& label = object.Add<DiskSkillLabel>();
  label.spriteRenderer = Template::Named("Sticker");
  // Pictures made from the sticker template go under this container, so its scale sets their size;
  // the small label changes only that.
  label.spriteContainer =
      object.AddChild("Pictures", {.position = {0, -outside, 0}, .scale = {size, 1.1f * size, size}}).Place();
  label.blurredCash = {"icons/cash", "icons/cash2", "icons/cash3"};
  label.blurredToken = {"icons/admission-tickets", "icons/admission-tickets2", "icons/admission-tickets3"};
}

// The result is ordered by slot number, and callers give it to the wheel as its items. `angleOf`
// returns the middle of a slot.
std::vector<Ref<GameObject>> AddSlots(GameObject& wheel, int count, float (*angleOf)(int slot)) {
  std::vector<Ref<GameObject>> slots;
  const float angle = 360.0f / static_cast<float>(count);
  for (int slot = 0; slot < count; ++slot) {
    // Half a width is taken off to get from the middle to the edge: with 8 slots of 45 degrees,
    // one centred at 0 starts at -22.5.
    AddSegment(wheel, Piece::Slot, angleOf(slot) - angle / 2, angle);
    // AddSegment's new object is taken to be the last child, so nothing else may be added to the
    // wheel in between.
    slots.push_back(wheel.Place().Children().back()->Object());
  }
  return slots;
}

// Sets up what both reward disks have in common. The Disk stays on the outer object, and the
// returned child carries the slots, so that it can turn by itself.
GameObject& BeginDisk(GameObject& object) {
  Disk& disk = object.Add<Disk>();
  disk.diskType = Disk::DiskType::Finish;
  disk.IsDestructible = false;
  disk.breaksLikeRings = true;
  return object.AddChild("Wheel");
}

// ---- both disks ----

void BuildLuckDisk(GameObject& object) {
  GameObject& turning = BeginDisk(object);
  FinalDiskLuck& wheel = turning.Add<FinalDiskLuck>();
  wheel.diskLuckItemDataList = {
      {RewardType::ATTACK, Color::Hex("F8506F"), {"icons/crossed-swords"}},
      {RewardType::ENERGY, Color::Hex("35C8F0"), {"icons/high-voltage"}},
      {RewardType::CASH, Color::Hex("4FD36A"), {"icons/cash", "icons/cash2", "icons/cash3"}},
      {RewardType::TOKEN,
       Color::Hex("8B5CFF"),
       {"icons/admission-tickets", "icons/admission-tickets2", "icons/admission-tickets3"}},
      {RewardType::SHIELD, Color::Hex("FF8F3A"), {"icons/shield"}},
  };
  // Count and angles come from FinalDiskLuck itself, so that the segments lie where the wheel
  // expects them.
  wheel.diskItems = AddSlots(turning, FinalDiskLuck::slotCount, FinalDiskLuck::AngleOfSlot);
  wheel.diskLabelPrefab = Template::Named("Reward label");
  AddRim(object, wheel);
}

using Skill = DiskSkillItemData::SkillCategory;
DiskSkillItemData Coins(int amount) {
  // The limits belong to the higher picture: 100 gets the first, 200 and 400 the second, 1000 the
  // third.
  const char* const picture = amount < 200 ? "icons/cash" : amount < 500 ? "icons/cash2" : "icons/cash3";
  return {1, std::to_string(amount), amount, picture, Color::Hex("4FD36A"), Skill::COIN};
}

void BuildSkillDisk(GameObject& object) {
  static const DiskSkillItemData energy = {1, "2", 2, "icons/high-voltage", Color::Hex("35C8F0"), Skill::ENERGY};
  static const DiskSkillItemData tokens = {1, "1", 1, "icons/admission-tickets", Color::Hex("8B5CFF"), Skill::TOKEN};
  static const DiskSkillItemData attack = {1, "", 1, "icons/crossed-swords", Color::Hex("F8506F"), Skill::ATTACK};
  static const DiskSkillItemData steal = {1, "", 1, "icons/treasure-chest", Color::Hex("FF8F3A"), Skill::STEAL};
  // Eight entries, one for each slot, in the order of the slots; the same holds for `rich`. Both
  // are static because the odds list below stores only their addresses, which have to outlast this
  // function.
  static const DiskSkillData usual = {{Coins(100), energy, Coins(200), tokens, Coins(100), attack, Coins(400), steal}};
  static const DiskSkillData rich = {{Coins(400), tokens, Coins(200), energy, Coins(1000), tokens, Coins(200), energy}};
  GameObject& wheel = BeginDisk(object);
  FinalDiskSkill& disk = wheel.Add<FinalDiskSkill>();
  // The shares add up to 1: the usual set has 0.8 and the rich one 0.2.
  disk.diskSkillOddInfoList = {{&usual, 0.8f}, {&rich, 0.2f}};
  // The minus sign makes the slots follow each other towards smaller angles. The step has to be 45
  // degrees for eight slots to close the circle.
  disk.diskItems =
      AddSlots(wheel, 8, [](int slot) { return -FinalDiskSkill::segmentAngle * static_cast<float>(slot); });
  disk.diskSkillLabelPrefab = Template::Named("Small reward label");
  AddRim(object, nullptr);
}
}  // namespace

// The disks look up both labels by these names, and DiskPools looks up both disks, so a new name
// has to be changed there too.
void AddRewardDisks(Templates& list) {
  AddStickerTemplates(list);
  list.Add("Reward label", BuildLabel);
  list.Add("Small reward label", [](GameObject& object) {
    BuildLabel(object);
    // Possible only after BuildLabel, which creates the container. 4.4 keeps the same stretch of
    // 1.1 as the large label.
    object.Get<DiskSkillLabel>()->spriteContainer->SetScale({4, 4.4f, 4});
  });
  list.Add("Luck disk", BuildLuckDisk);
  list.Add("Skill disk", BuildSkillDisk);
}

}  // namespace scenes
