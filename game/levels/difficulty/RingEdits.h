#pragma once
#include <algorithm>

#include "game/levels/LevelData.h"

// Helpers of LevelAssist for the pieces of a ring.
namespace game {

inline bool Touch(float a, float b) { return std::abs(AngleBetween(b - a)) < 0.5f; }
inline float EndOf(const SegmentData& piece) { return piece.start + piece.arc; }
// True if a safe piece may have this length after an edit.
inline bool IsPieceArc(float arc) { return arc >= 30 && arc <= 90; }
inline std::string SafeStyle(const SegmentData& piece) { return piece.style == "slim" ? "slim" : ""; }

// Also works for angles outside 0 to 360.
inline bool Overlaps(const Arc& a, const Arc& b) {
  const float way = WrapAngle(b.from - a.from);
  return way < a.Width() || way + b.Width() > 360;
}

// A stable sort for short lists.
template <class T, class IsBefore>
void SortStable(std::vector<T>& list, IsBefore isBefore) {
  for (auto next = list.begin(); next != list.end(); ++next) {
    std::rotate(std::upper_bound(list.begin(), next, *next, isBefore), next, next + 1);
  }
}

}  // namespace game
