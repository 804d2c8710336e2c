#pragma once
#include <algorithm>
#include <optional>
#include <queue>
#include <ranges>
#include <vector>

#include "base/Log.h"
#include "base/Random.h"

// Functions that draw items from lists or change the order of lists. Unless a generator or a seed is passed, they use
// the shared random generator. Functions that return one item throw if the list is empty, unless a comment says
// otherwise.
namespace game {

// All ranges except vectors.
template <class Sequence>
concept OtherSequence =
    std::ranges::input_range<Sequence> && !requires(Sequence list) { []<class T>(const std::vector<T>&) {}(list); };

template <class Sequence>
auto ToVector(Sequence&& sequence) {
  std::vector<std::ranges::range_value_t<Sequence>> list;
  for (auto&& item : sequence) list.push_back(item);
  return list;
}

// ---- drawing items ----

template <class T>
const T& GetRandom(const std::vector<T>& list, base::Random& random = base::Random::Shared()) {
  return list.at(static_cast<std::size_t>(random.Below(static_cast<int>(list.size()))));
}
template <class T>
const T& GetRandom(const std::vector<T>& list, std::int32_t seed) {  // returns the same item for the same seed
  base::Random random(seed);
  return GetRandom(list, random);
}

template <class T>
const T& GetRandomElement(const std::vector<T>& list) {
  return GetRandom(list);
}
template <OtherSequence Sequence>  // iterates once over the range
auto GetRandom(Sequence&& sequence) {
  return GetRandom(ToVector(sequence));
}

template <class T>
T GetRandomValue(const std::vector<T>& list) {  // returns an empty value if the list is empty
  return list.empty() ? T() : GetRandom(list);
}

// Draws an item; its probability is proportional to its weight. If `total` is larger than the sum of the weights, the
// last item becomes more likely.
template <class T>
const T& BiasedRandomListItem(const std::vector<T>& items, const std::vector<float>& weights,
                              std::optional<float> total = std::nullopt) {
  float sum = 0;
  for (const float weight : weights) sum += weight;
  if (weights.empty()) return items.at(items.size());  // out of range
  const float target = base::Random::Shared().Between(0.0f, total.value_or(sum));
  std::size_t index = 0;
  for (float reached = 0; index + 1 < weights.size(); ++index) {
    reached += weights[index];
    if (reached >= target) break;
  }
  return items.at(index);
}

// Returns all items in random order: each item gets a random number, and the smallest number comes first.
template <class T>
std::vector<T> GetRandoms(const std::vector<T>& list, base::Random& random = base::Random::Shared()) {
  std::vector<std::pair<int, std::size_t>> drawn;
  for (std::size_t i = 0; i < list.size(); ++i) drawn.emplace_back(random.Next(), i);
  std::ranges::sort(drawn);
  std::vector<T> items;
  for (const auto& [number, place] : drawn) items.push_back(list[place]);
  return items;
}

template <OtherSequence Sequence>
auto GetRandoms(Sequence&& sequence, base::Random& random = base::Random::Shared()) {
  return GetRandoms(ToVector(sequence), random);
}

// Returns this number of items, each at most once. Returns nullopt if the list has fewer items.
template <class T>
std::optional<std::vector<T>> GetDistinctRandomValues(const std::vector<T>& list, int amount) {
  const auto wanted = static_cast<std::size_t>(std::max(amount, 0));
  if (list.size() < wanted) return std::nullopt;
  std::vector<T> values = GetRandoms(list);
  values.erase(values.begin() + static_cast<std::ptrdiff_t>(wanted), values.end());
  return values;
}

// ---- indexes ----

// Returns the nearest item if the index is outside the list.
template <class T>
const T& GetClamped(const std::vector<T>& list, int index) {
  return list.at(static_cast<std::size_t>(std::clamp(index, 0, std::max(static_cast<int>(list.size()) - 1, 0))));
}

// Continues with the first item after the last one. Returns the last item for all negative indexes.
template <class T>
const T& GetLooped(const std::vector<T>& list, int index) {
  const auto size = list.size();
  if (size == 0) return list.at(0);
  return list[index < 0 ? size - 1 : static_cast<std::size_t>(index) % size];
}

template <std::ranges::input_range Sequence, class Predicate>
int IndexOf(Sequence&& sequence, Predicate isWanted) {  // index of the first match; -1 if there is none
  int index = 0;
  for (auto&& item : sequence) {
    if (isWanted(item)) return index;
    ++index;
  }
  return -1;
}

template <class T>
// If `values` contains an item several times, `list` needs it only once.
bool ContainsAll(const std::vector<T>& list, const std::vector<T>& values) {
  return std::ranges::all_of(values, [&](const T& value) { return std::ranges::find(list, value) != list.end(); });
}

// ---- copies ----

template <class T>
std::vector<T> Clone(const std::vector<T>& list) {
  return list;
}
template <class T>
std::queue<T> Clone(const std::queue<T>& queue) {
  return queue;
}

// ---- changing the order ----

template <class T>
void Shuffle(std::vector<T>& list) {
  for (T& item : list) {
    std::swap(item, list[static_cast<std::size_t>(base::Random::Shared().Below(static_cast<int>(list.size())))]);
  }
}

template <class T>
void Swap(std::vector<T>& list, int first, int second) {
  const int count = static_cast<int>(list.size()), larger = std::max(first, second);
  if (larger >= count) {
    return base::LogError("Can't swap indexes, the list is out of range : {} > {}", larger, count);
  }
  std::swap(list.at(static_cast<std::size_t>(first)), list.at(static_cast<std::size_t>(second)));
}

// Swaps two ranges of items, each given by its first and its last index. The ranges may have different lengths, but
// must not overlap.
template <class T>
void SwapRange(std::vector<T>& list, int baseFirst, int baseSecond, int destinationFirst, int destinationSecond) {
  const int count = static_cast<int>(list.size());
  const int largest = std::max({baseFirst, baseSecond, destinationFirst, destinationSecond});
  if (largest >= count) {
    return base::LogError("Can't swap index range, the list is out of range : {} > {}", largest, count);
  }
  if (destinationFirst < baseFirst) {
    std::swap(baseFirst, destinationFirst);
    std::swap(baseSecond, destinationSecond);
  }
  static_cast<void>(list.at(static_cast<std::size_t>(baseFirst)));  // throws if the index is negative
  if (baseSecond < baseFirst || destinationFirst <= baseSecond || destinationSecond < destinationFirst) {
    return base::LogError("Can't swap index range, the ranges overlap or are reversed");
  }
  const auto first = list.begin() + baseFirst, behind = list.begin() + destinationSecond + 1;
  const auto between = std::rotate(first, list.begin() + destinationFirst, behind);
  std::rotate(between, between + (baseSecond - baseFirst + 1), behind);
}

// Moves `offset` items from the end to the front. If `offset` is negative, moves items from the front to the end.
template <class T>
void Shift(std::vector<T>& list, int offset) {
  const int count = static_cast<int>(list.size());
  if (offset >= count || offset <= -count) {
    return base::LogError("Can't shift, the list does not have enough elements");
  }
  std::ranges::rotate(list, list.begin() + (offset > 0 ? count - offset : -offset));
}

}  // namespace game
