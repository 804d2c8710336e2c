// Disks are described by texts, like the rings of levels: a letter for each 15 degrees, "#" safe, "x" deadly, "." a
// gap.
#include "scenes/island/rounds/Disks.h"

#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "game/island/rounds/Disk.h"
#include "game/levels/rings/Tags.h"
#include "scenes/run/Rings.h"

namespace scenes {
using namespace game;

namespace {
using Type = Disk::DiskType;
// One disk of the tower. The text needs 24 letters, since 24 * 15 = 360 degrees. "Disk easy 2"
// reads as a gap of 60 degrees, 60 safe, 30 deadly, 30 safe, a gap of 60 and 120 safe. The kinds
// differ by their deadly part: none for start, begin and winding, 30 degrees for easy, 60 to 90
// for mid and 120 to 150 for hard.
struct Row {
  const char* name;
  ChunkGenerator::Pool pool;
  Type type;
  std::string_view pieces;
};
// Only a few kinds of pieces, since all pieces of a kind are drawn together.
constexpr Row rows[] = {
    {"Disk start", ChunkGenerator::Start, Type::Start, "########################"},
    {"Disk begin 1", ChunkGenerator::Begin, Type::Begin, "....####################"},
    {"Disk begin 2", ChunkGenerator::Begin, Type::Begin, "....########....########"},
    {"Disk begin 3", ChunkGenerator::Begin, Type::Begin, "........################"},
    {"Disk begin 4", ChunkGenerator::Begin, Type::Begin, "....####....####....####"},
    {"Disk easy 1", ChunkGenerator::Easy, Type::Easy, "....########xx##########"},
    {"Disk easy 2", ChunkGenerator::Easy, Type::Easy, "....####xx##....########"},
    {"Disk easy 3", ChunkGenerator::Easy, Type::Easy, "....########....xx######"},
    {"Disk easy 4", ChunkGenerator::Easy, Type::Easy, "......########xx########"},
    {"Disk mid 1", ChunkGenerator::Mid, Type::Mid, "....xx########xx########"},
    {"Disk mid 2", ChunkGenerator::Mid, Type::Mid, "....####xx##....####xx##"},
    {"Disk mid 3", ChunkGenerator::Mid, Type::Mid, "....####xxxx####xx######"},
    {"Disk mid 4", ChunkGenerator::Mid, Type::Mid, "....##xx####....xx######"},
    {"Disk hard 1", ChunkGenerator::Hard, Type::Hard, "....xx####xx####xx####xx"},
    {"Disk hard 2", ChunkGenerator::Hard, Type::Hard, "....##xxxx####xx####xxxx"},
    {"Disk hard 3", ChunkGenerator::Hard, Type::Hard, "....xxxx####....xxxx####"},
    {"Disk hard 4", ChunkGenerator::Hard, Type::Hard, "....####xx##xxxx##xx####"},
    {"Disk winding 1", ChunkGenerator::Asmr, Type::Asmr, "................########"},
    {"Disk winding 2", ChunkGenerator::Asmr, Type::Asmr, "........####....####...."},
    {"Disk winding 3", ChunkGenerator::Asmr, Type::Asmr, "....................####"},
    {"Disk winding 4", ChunkGenerator::Asmr, Type::Asmr, "####....####....####...."},
    {"Disk winding 5", ChunkGenerator::Asmr, Type::Asmr, "........########........"},
};

// AddPieces makes the pieces from the text; the loop then goes over them to set tags and
// materials, so it has to come second.
void BuildDisk(GameObject& object, const Row& row) {
  Disk& disk = object.Add<Disk>();
  disk.diskType = row.type;
  disk.breaksLikeRings = true;
  AddPieces(object, row.pieces);
  for (const Ref<Renderer>& piece : object.FindAllBelow<Renderer>()) {
    // Each piece with a renderer must have a collider at or below it, as the result is used
    // without a check.
    const Ref<MeshCollider> surface = piece->FindBelow<MeshCollider>();
    // Read before the tag may be replaced by "Start" below, because the collider's tag is the only
    // sign of a deadly piece here.
    const bool isDeadly = surface->Object().Tag() == tags::Fail;
    // The tag is repeated on the renderer's object, so that piece and collider agree.
    if (isDeadly) piece->Object().SetTag(tags::Fail);
    if (row.type == Type::Start) surface->Object().SetTag("Start");
    piece->SetMaterial(isDeadly ? ObstacleMaterial() : DiskMaterial());
  }
}
}  // namespace

Material& DiskMaterial() {
  // The copy is made at the first call and then shared by all disks, so a change to it recolours
  // them all but leaves the "ring" material as it was.
  static Material& material = Material::Named("ring").Copy("disk");
  return material;
}
Material& ObstacleMaterial() {
  static Material& material = Material::Named("danger").Copy("obstacle");
  return material;
}

void AddDiskTemplates(Templates& list) {
  for (const Row& row : rows) {
    // Keeping a reference to the row is fine even if the disk is built much later, since the table
    // lives as long as the program.
    list.Add(row.name, [&row](GameObject& object) { BuildDisk(object, row); });
  }
}

// The pool of a row serves directly as the index of the array, so a new row joins its pool without
// further code. Within a pool the order of the table is kept.
std::array<std::vector<Template>, ChunkGenerator::PoolCount> DiskPools() {
  std::array<std::vector<Template>, ChunkGenerator::PoolCount> pools;
  for (const Row& row : rows) pools[row.pool].push_back(Template::Named(row.name));
  // No row belongs to the finish. Its two disks are registered in AddRewardDisks, and the names
  // must match.
  pools[ChunkGenerator::Finish] = {Template::Named("Skill disk"), Template::Named("Luck disk")};
  return pools;
}

}  // namespace scenes
