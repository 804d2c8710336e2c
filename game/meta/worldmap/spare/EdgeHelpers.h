#pragma once
#include <span>
#include <vector>

namespace game {

// The edges of a mesh, as its triangles run: three vertex indices each.
struct EdgeHelpers {
  struct Edge {
    int v1 = 0, v2 = 0;     // from, to
    int triangleIndex = 0;  // index of the triangle's first vertex
    bool operator==(const Edge&) const = default;
  };

  static std::vector<Edge> GetEdges(std::span<const int> triangles);
  static std::vector<Edge> FindBoundary(std::vector<Edge> edges);  // edges of only one triangle
  static std::vector<Edge> SortEdges(std::vector<Edge> edges);     // each begins at the end of the previous edge
};

}  // namespace game
