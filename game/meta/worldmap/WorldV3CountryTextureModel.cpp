/*
 * Reduces the alpha of a picture to two rows for each column: the edge met first from one side,
 * and a painted row near the middle. The constructor does all the work in a fixed order, as
 * FillGaps needs the -1 that FindEdge leaves in empty columns. Afterwards GetPointAtFraction only
 * looks up.
 */
#include "game/meta/worldmap/WorldV3CountryTextureModel.h"

namespace game {

WorldV3CountryTextureModel::WorldV3CountryTextureModel(int width, int height, std::vector<float> alpha,
                                                       Direction direction)
    : width(width), height(height) {
  // Too short an input is padded with transparent pixels, so the indexing below stays inside.
  alpha.resize(static_cast<std::size_t>(width) * height);
  FindEdge(alpha, direction);
  FillGaps();
  FindCenters(alpha);
}

void WorldV3CountryTextureModel::FindEdge(const std::vector<float>& alpha, Direction direction) {
  points.assign(width, -1);
  int first = -1, last = -1;
  for (int x = 0; x < width; ++x) {
    for (int step = 0; step < height && points[x] < 0; ++step) {
      const int row = direction == Direction::Down ? step : height - 1 - step;
      if (alpha[x + row * width] > 0) points[x] = static_cast<float>(row);
    }
    if (points[x] <= 0) continue;
    if (first < 0) first = x;
    last = x;
  }
  // As shares of the width: columns 20 to 180 of 200 give 0.1 and 0.9.
  if (first >= 0) visualOffsets = base::Vec2{static_cast<float>(first), static_cast<float>(last)} * (1.0f / width);
}

// Empty columns take the edge of the nearest one, rather of that to the left.
void WorldV3CountryTextureModel::FillGaps() {
  // Places outside the picture count as empty, so the search may run past both ends. A wholly
  // empty picture keeps its -1.
  const auto at = [this](int x) { return x >= 0 && x < width ? points[x] : -1; };
  for (int x = 0; x < width; ++x) {
    for (int distance = 1; distance < width && points[x] < 0; ++distance) {
      if (at(x - distance) > 0) {
        points[x] = at(x - distance);
      } else if (at(x + distance) > 0) {
        points[x] = at(x + distance);
      }
    }
  }
}

void WorldV3CountryTextureModel::FindCenters(const std::vector<float>& alpha) {
  const int middle = static_cast<int>(std::nearbyint(height * 0.5));
  centers.assign(width, static_cast<float>(middle));
  for (int x = 0; x < width; ++x) {
    // Searches outwards from the middle and takes the higher row when both are painted; a column
    // without any hit keeps the middle.
    for (int distance = 0; middle - distance >= 0 && middle + distance < height; ++distance) {
      const int up = middle + distance, down = middle - distance;
      if (alpha[x + up * width] <= 0.1f && alpha[x + down * width] <= 0.1f) continue;
      centers[x] = static_cast<float>(alpha[x + up * width] > 0.1f ? up : down);
      break;
    }
  }
}

float WorldV3CountryTextureModel::GetPointAtFraction(float progress) const {
  if (points.empty()) return -1;
  // The nearest column counts: of five, 0.6 gives 2.4 and so column 2. Values outside 0 to 1 end
  // at the first or last.
  const double column = std::nearbyint((points.size() - 1) * static_cast<double>(progress));
  return points[static_cast<std::size_t>(std::clamp(column, 0.0, points.size() - 1.0))];
}

}  // namespace game
