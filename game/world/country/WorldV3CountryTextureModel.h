#pragma once
#include <vector>

#include "base/Maths.h"

namespace game {

// The upper or lower edge of a country's silhouette, for each column of pixels. Gifts and the flag are placed on it.
class WorldV3CountryTextureModel {
 public:
  enum class Direction { Up, Down };

  // `alpha` has width * height values from 0 to 1, the lowest row first.
  WorldV3CountryTextureModel(int width, int height, std::vector<float> alpha, Direction direction);

  int Width() const { return width_; }
  int Height() const { return height_; }
  const std::vector<float>& Points() const { return points_; }  // row of the edge; all -1 for an empty picture
  base::Vec2 VisualOffsets() const { return visualOffsets_; }   // left and right end, as fractions of the width
  // Returns the row of the edge. `progress`: 0 to 1 across the whole picture.
  float GetPointAtFraction(float progress) const;
  // Position of the edge at this fraction of the country, as fractions of the picture.
  base::Vec2 EdgeAt(float share) const;
  // For each column, the filled row nearest to half the height of the picture.
  const std::vector<float>& CalculateCenterPositions() const { return centers_; }

  // ---- for callers outside this game ----
  void SetVisualOffsets(base::Vec2 offsets) { visualOffsets_ = offsets; }

 private:
  void FindEdge(const std::vector<float>& alpha, Direction direction);
  void FillGaps();
  void FindCenters(const std::vector<float>& alpha);

  int width_, height_;
  std::vector<float> points_, centers_;
  base::Vec2 visualOffsets_ = {0, 1};
};

}  // namespace game
