#include "game/levels/BoostData.h"

#include "game/config/Config.h"
#include "game/config/TowerConfigs.h"

namespace game {

// As authors write it; the turn as angles about the three axes.
struct BoostDataFields {
  int boostId = 0;
  float x = 0, y = 0, z = 0;
  float turnX = 0, turnY = 0, turnZ = 0;
  Template boostPrefab;
  static const base::Record& Fields();

  static BoostDataFields From(const BoostData& boost) {
    const Vec3 place = boost.boostPosition, turn = boost.boostRotation.ToEuler();
    return {boost.boostId, place.x, place.y, place.z, turn.x, turn.y, turn.z, boost.boostPrefab};
  }
  void PutInto(BoostData& boost) const {
    boost.boostId = boostId;
    boost.boostPosition = {x, y, z};
    boost.boostRotation = Rotation::Euler(turnX, turnY, turnZ);
    boost.boostPrefab = boostPrefab;
  }
};
RECORD_FIELDS(BoostDataFields, boostId, x, y, z, turnX, turnY, turnZ, boostPrefab)

const base::FieldType& FieldTypeOf(const BoostData*) {
  static const base::FieldType& fields = base::detail::TypeFor<BoostDataFields>();
  static const base::FieldType type{
      .read =
          [](const base::FieldType&, void* field, base::detail::JsonReader& json) {
            BoostDataFields read = BoostDataFields::From(*static_cast<BoostData*>(field));
            if (!fields.read(fields, &read, json)) return false;
            read.PutInto(*static_cast<BoostData*>(field));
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

BoostData::BoostData(int id, Vec3 position, const Rotation& rotation)
    : boostId(id), boostPosition(position), boostRotation(rotation) {}
BoostData::BoostData(const Template& prefab, Vec3 position, const Rotation& rotation)
    : boostId(-1), boostPosition(position), boostRotation(rotation), boostPrefab(prefab) {}

Vec3 BoostData::Position() const { return boostPosition * Config<PlatformSpawnConfig>().OffsetFactor; }

}  // namespace game
