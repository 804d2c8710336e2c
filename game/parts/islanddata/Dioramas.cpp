#include "game/parts/islanddata/Dioramas.h"

#include <algorithm>

#include "game/common/helpers/Table.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {

RECORD_FIELDS(DioramaElement, name, items, heights, thumbnails, foot)
RECORD_FIELDS(DioramaInfo, dioramaName, theme, ground, segments, backToFront, diskMaterial, mainObstacleColor,
              midObstacleColor, specObstacleColor, mainBrokenColor, midBrokenColor, specBrokenColor)
RECORD_FIELDS(Dioramas, dioramas)

std::string DioramaInfo::TitleKey() const {
  std::string key = "ISLAND_" + LocalizationManager::Capitals(dioramaName);
  std::ranges::replace(key, ' ', '_');
  return key;
}
std::string DioramaInfo::Name() const { return LocalizationManager::GetStringOr(TitleKey(), dioramaName); }

const Dioramas& Dioramas::Instance() {
  static const Dioramas& all = []() -> Dioramas& {
    Dioramas& read = ReadTable<Dioramas>("tables/island/islands.json");
    if (read.dioramas.empty()) read.dioramas.emplace_back();
    return read;
  }();
  return all;
}

const DioramaInfo& Dioramas::At(int level) const {
  const int last = static_cast<int>(dioramas.size()) - 1;
  return dioramas[static_cast<std::size_t>(std::clamp(level, 0, last))];
}

}  // namespace game
