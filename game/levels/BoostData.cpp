/*
 * Converts boosts to and from their fields in level files, and turns, mirrors and places them
 * along the tower. Authored heights count downwards from the first ring as negative y. They stay
 * unscaled in the boost; the two Position methods apply the configured ring distances when asked.
 */
#include "game/levels/BoostData.h"

#include "game/levels/LevelData.h"
#include "game/levels/LevelDataBuilder.h"

namespace game {

// The fields of a boost in a level file. `boostPrefab` may contain an unknown name. The three turns are Euler angles.
struct BoostDataFields {
  int boostId = 0;
  float x = 0, y = 0, z = 0;
  float turnX = 0, turnY = 0, turnZ = 0;
  std::string boostPrefab;
  static const base::Record& Fields();

  static BoostDataFields From(const BoostData& boost) {
    const Vec3 place = boost.boostPosition_, turn = boost.boostRotation_.ToEuler();
    return {boost.boostId_, place.x, place.y, place.z, turn.x, turn.y, turn.z, boost.boostPrefab_.Name()};
  }
  BoostData Read() const {
    const Vec3 place = {x, y, z};
    const base::Rotation turn = Rotation::Euler(turnX, turnY, turnZ);
    // A prefab name wins over the id, which then becomes -1.
    return boostPrefab.empty() ? BoostData(boostId, place, turn) : BoostData(Template::Named(boostPrefab), place, turn);
  }
};
RECORD_FIELDS(BoostDataFields, boostId, x, y, z, turnX, turnY, turnZ, boostPrefab)

const base::FieldType& FieldTypeOf(const BoostData*) {
  static const base::FieldType& fields = base::detail::TypeFor<BoostDataFields>();
  static const base::FieldType type{
      .read =
          [](const base::FieldType&, void* field, base::detail::JsonReader& json) {
            // Starting from the present values lets fields that the JSON does not set keep them.
            // The boost itself changes only after a successful read.
            BoostDataFields read = BoostDataFields::From(*static_cast<BoostData*>(field));
            if (!fields.read(fields, &read, json)) return false;
            *static_cast<BoostData*>(field) = read.Read();
            return true;
          },
      .write =
          [](const base::FieldType&, const void* field, base::detail::JsonWriter& json) {
            const BoostDataFields written = BoostDataFields::From(*static_cast<const BoostData*>(field));
            fields.write(fields, &written, json);
          },
  };
  return type;
}

BoostData::BoostData(int id, Vec3 position, const base::Rotation& rotation)
    : boostId_(id), boostPosition_(position), boostRotation_(rotation) {}
BoostData::BoostData(const Template& prefab, Vec3 position, const base::Rotation& rotation)
    : boostId_(-1), boostPosition_(position), boostRotation_(rotation), boostPrefab_(prefab) {}

// A boost exactly at a ring's height belongs to that ring: with spacings of 10, y -10 gives ring
// 1, and y -12 too. Heights above the tower give 0, those below it the last ring.
std::size_t BoostData::RingAbove(const std::vector<RingData>& rings) const {
  float below = -boostPosition_.y;
  std::size_t ring = 0;
  while (ring + 1 < rings.size() && below >= rings[ring].spacing) below -= rings[ring++].spacing;
  return ring;
}

// The turn is multiplied from the left to act around the tower's axis, so the boost keeps facing
// the same way relative to the tower.
void BoostData::TurnAroundTower(float degrees) {
  const base::Rotation turn = Rotation::Yaw(degrees);
  boostPosition_ = turn * boostPosition_;
  boostRotation_ = turn * boostRotation_;
}

void BoostData::Mirror() {
  boostPosition_.z = -boostPosition_.z;
  // Built from the yaw alone: 30 degrees become 150.
  boostRotation_ = Rotation::Yaw(180 - boostRotation_.ToEuler().y);
}

void BoostData::Move(float height) { boostPosition_.y += height; }

// Scales the authored height like the distances between rings.
Vec3 BoostData::Position() const {
  constexpr float usualDrop = 15;
  const std::optional<float> even = LevelDataBuilder::EvenDrop();
  // An even drop of 12 gives 0.8, so a boost authored at -30 lies 24 below the start.
  const float stretch = even ? *even / usualDrop : LevelDataBuilder::OffsetFactor();
  return {boostPosition_.x, LevelDataBuilder::StartY() + boostPosition_.y * stretch, boostPosition_.z};
}

// Scales the authored height ring by ring, since the configuration scales only some distances.
Vec3 BoostData::Position(const std::vector<RingData>& rings) const {
  // With spacings of 10 and 10, and drops of 8 and 20, y -15 passes the first ring with 5 left.
  // Those become 10 in the second gap, so the boost lies 18 below the start.
  float below = -boostPosition_.y, height = LevelDataBuilder::StartY();  // distance below the ring at `height`
  for (const RingData& ring : rings) {
    const float drop = LevelDataBuilder::Drop(ring);
    if (below < ring.spacing) {
      // Being between 0 and the spacing rules out a division by zero. Heights above the first
      // ring, and what remains below the last gap, are not scaled.
      if (below > 0) below *= drop / ring.spacing;
      break;
    }
    below -= ring.spacing;
    height -= drop;
  }
  return {boostPosition_.x, height - below, boostPosition_.z};
}

}  // namespace game
