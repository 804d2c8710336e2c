#pragma once
#include <algorithm>
#include <optional>
#include <vector>

#include "base/Random.h"

// Picks from lists, with the shared random numbers. An empty list has nothing to pick: that throws, where not said
// otherwise.
namespace game {

template <class T>
const T& GetRandom(const std::vector<T>& list) {
  return list.at(list.empty() ? 0
                              : static_cast<std::size_t>(base::Random::Shared().Below(static_cast<int>(list.size()))));
}

template <class T>
T GetRandomValue(const std::vector<T>& list) {  // an empty value when the list is empty
  return list.empty() ? T() : GetRandom(list);
}

// Each item as likely as its weight says. A total above the sum of the weights makes the last item likelier.
template <class T>
const T& BiasedRandomListItem(const std::vector<T>& items, const std::vector<float>& weights,
                              std::optional<float> total = std::nullopt) {
  float sum = 0;
  for (const float weight : weights) sum += weight;
  const float target = base::Random::Shared().Between(0.0f, total.value_or(sum));
  std::size_t index = 0;
  for (float reached = 0; index + 1 < weights.size(); ++index) {
    reached += weights[index];
    if (reached >= target) break;
  }
  return items.at(index);
}

template <class T>
void Shuffle(std::vector<T>& list) {
  for (T& item : list) {
    std::swap(item, list[static_cast<std::size_t>(base::Random::Shared().Below(static_cast<int>(list.size())))]);
  }
}

template <class T>
std::vector<T> GetRandoms(std::vector<T> list) {  // all of them in random order
  Shuffle(list);
  return list;
}

// The nearest item for an index outside of the list.
template <class T>
const T& GetClamped(const std::vector<T>& list, int index) {
  return list.at(static_cast<std::size_t>(std::clamp(index, 0, std::max(static_cast<int>(list.size()) - 1, 0))));
}

// From the last item on to the first one again. The last one for every index below 0.
template <class T>
const T& GetLooped(const std::vector<T>& list, int index) {
  const auto size = list.size();
  if (size == 0) return list.at(0);
  return list[index < 0 ? size - 1 : static_cast<std::size_t>(index) % size];
}

}  // namespace game
