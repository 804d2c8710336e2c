#pragma once
#include <vector>

#include "base/Maths.h"

namespace game {

// The upper or lower edge of a country's silhouette, column by column: where gifts stand on it and how far it reaches.
class WorldV3CountryTextureModel {
 public:
  enum class Direction { Up, Down };

  // `alpha` holds the picture row by row, the lowest first: width * height values from 0 to 1.
  WorldV3CountryTextureModel(int width, int height, std::vector<float> alpha, Direction direction);

  int Width() const { return width_; }
  int Height() const { return height_; }
  const std::vector<float>& Points() const { return points_; }  // the edge's row; -1 everywhere in an empty picture
  base::Vec2 VisualOffsets() const { return visualOffsets_; }   // from where to where it reaches, as parts of the width
  void SetVisualOffsets(base::Vec2 offsets) { visualOffsets_ = offsets; }
  float GetPointAtFraction(float progress) const;  // 0 to 1 across the whole picture
  // Where the edge is at this part of the country, as parts of the picture.
  base::Vec2 EdgeAt(float share) const;
  // In each column the filled row that is nearest to the middle.
  const std::vector<float>& CalculateCenterPositions() const { return centers_; }

 private:
  void FindEdge(const std::vector<float>& alpha, Direction direction);
  void FillGaps();
  void FindCenters(const std::vector<float>& alpha);

  int width_, height_;
  std::vector<float> points_, centers_;
  base::Vec2 visualOffsets_ = {0, 1};
};

}  // namespace game
