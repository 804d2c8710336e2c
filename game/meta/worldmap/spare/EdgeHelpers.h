#pragma once
#include <span>
#include <vector>

namespace game {

// The edges of a mesh, as its triangles run: three numbers of vertices for each.
struct EdgeHelpers {
  struct Edge {
    int v1 = 0, v2 = 0;     // from, to
    int triangleIndex = 0;  // where its triangle begins
    bool operator==(const Edge&) const = default;
  };

  static std::vector<Edge> GetEdges(std::span<const int> triangles);
  static std::vector<Edge> FindBoundary(std::vector<Edge> edges);  // those that no other triangle shares
  static std::vector<Edge> SortEdges(std::vector<Edge> edges);     // each begins where the one before it ends
};

}  // namespace game
