/*
 * Finds the outline of a triangle mesh: GetEdges lists directed edges, FindBoundary drops those
 * shared by two triangles, and SortEdges chains the rest. Edges match by vertex number, and
 * neighbours must have the same winding so that their common edge appears in both directions.
 */
#include "spare/world/EdgeHelpers.h"

#include <algorithm>
#include <map>
#include <utility>

namespace game {

std::vector<EdgeHelpers::Edge> EdgeHelpers::GetEdges(std::span<const int> triangles) {
  std::vector<Edge> edges;
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const int a = triangles[i], b = triangles[i + 1], c = triangles[i + 2], at = static_cast<int>(i);
    edges.insert(edges.end(), {{a, b, at}, {b, c, at}, {c, a, at}});
  }
  return edges;
}

// Removes pairs of opposite edges, since they lie between two triangles. If an edge exists several times, the last ones
// form pairs.
std::vector<EdgeHelpers::Edge> EdgeHelpers::FindBoundary(std::vector<Edge> edges) {
  std::map<std::pair<int, int>, std::vector<std::size_t>> waiting;
  for (std::size_t i = 0; i < edges.size(); ++i) waiting[{edges[i].v1, edges[i].v2}].push_back(i);
  std::vector<bool> isInside(edges.size());
  for (std::size_t i = edges.size(); i-- > 0;) {
    if (isInside[i]) continue;
    // Going backwards, an unpaired edge is the last of its list, so this removes the edge itself
    // before a twin is sought.
    waiting[{edges[i].v1, edges[i].v2}].pop_back();
    std::vector<std::size_t>& twins = waiting[{edges[i].v2, edges[i].v1}];
    if (twins.empty()) continue;
    isInside[i] = isInside[twins.back()] = true;
    twins.pop_back();
  }
  std::size_t i = 0;
  // Counts along with the edges, so it relies on one call for each edge in order.
  std::erase_if(edges, [&](const Edge&) { return isInside[i++]; });
  return edges;
}

std::vector<EdgeHelpers::Edge> EdgeHelpers::SortEdges(std::vector<Edge> edges) {
  for (auto edge = edges.begin(); edges.end() - edge > 2; ++edge) {
    const auto next = std::find_if(edge + 1, edges.end(), [&](const Edge& other) { return other.v1 == edge->v2; });
    // Edges 1-2, 3-1, 2-3 become 1-2, 2-3, 3-1. Without a successor, the next edge stays and
    // begins another chain.
    if (next != edges.end()) std::iter_swap(edge + 1, next);
  }
  return edges;
}

}  // namespace game
