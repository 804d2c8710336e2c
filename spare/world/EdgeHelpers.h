#pragma once
#include <span>
#include <vector>

namespace game {

// Finds the edges of a triangle mesh. `triangles` has three vertex indices for each triangle.
struct EdgeHelpers {
  struct Edge {
    int v1 = 0, v2 = 0;     // vertex indices; the edge runs from v1 to v2
    int triangleIndex = 0;  // position in `triangles` at which the edge's triangle begins
    bool operator==(const Edge&) const = default;
  };

  static std::vector<Edge> GetEdges(std::span<const int> triangles);
  static std::vector<Edge> FindBoundary(std::vector<Edge> edges);  // returns the edges that only one triangle has
  // Sorts the edges along each outline in turn: an edge begins where the previous edge of its outline ends.
  static std::vector<Edge> SortEdges(std::vector<Edge> edges);
};

}  // namespace game
