#pragma once
#include <algorithm>
#include <optional>
#include <queue>
#include <ranges>
#include <vector>

#include "base/Log.h"
#include "base/Random.h"

// Picks from lists, in most cases with the shared random numbers, and changes of their order. An empty list has nothing
// to pick: that throws, where not said otherwise.
namespace game {

// Anything else that one can go through.
template <class Sequence>
concept OtherSequence =
    std::ranges::input_range<Sequence> && !requires(Sequence list) { []<class T>(const std::vector<T>&) {}(list); };

template <class Sequence>
auto ToVector(Sequence&& sequence) {
  std::vector<std::ranges::range_value_t<Sequence>> list;
  for (auto&& item : sequence) list.push_back(item);
  return list;
}

// ---- picks ----

template <class T>
const T& GetRandom(const std::vector<T>& list, base::Random& random = base::Random::Shared()) {
  return list.at(static_cast<std::size_t>(random.Below(static_cast<int>(list.size()))));
}
template <class T>
const T& GetRandom(const std::vector<T>& list, std::int32_t seed) {  // the same one for the same seed
  base::Random random(seed);
  return GetRandom(list, random);
}

template <class T>
const T& GetRandomElement(const std::vector<T>& list) {
  return GetRandom(list);
}
template <OtherSequence Sequence>  // of any other kind: it is gone through once
auto GetRandom(Sequence&& sequence) {
  return GetRandom(ToVector(sequence));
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
  if (weights.empty()) return items.at(items.size());  // out of range
  const float target = base::Random::Shared().Between(0.0f, total.value_or(sum));
  std::size_t index = 0;
  for (float reached = 0; index + 1 < weights.size(); ++index) {
    reached += weights[index];
    if (reached >= target) break;
  }
  return items.at(index);
}

// All of them, in any order: each draws a number, and the smallest comes first.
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

// So many of them, each at most once. None at all when the list has fewer.
template <class T>
std::optional<std::vector<T>> GetDistinctRandomValues(const std::vector<T>& list, int amount) {
  const auto wanted = static_cast<std::size_t>(std::max(amount, 0));
  if (list.size() < wanted) return std::nullopt;
  std::vector<T> values = GetRandoms(list);
  values.erase(values.begin() + static_cast<std::ptrdiff_t>(wanted), values.end());
  return values;
}

// ---- places in a list ----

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

template <std::ranges::input_range Sequence, class Predicate>
int IndexOf(Sequence&& sequence, Predicate isWanted) {  // of the first one; -1 when there is none
  int index = 0;
  for (auto&& item : sequence) {
    if (isWanted(item)) return index;
    ++index;
  }
  return -1;
}

template <class T>
bool ContainsAll(const std::vector<T>& list, const std::vector<T>& values) {  // one match serves equal values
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

// ---- changes of the order ----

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

// Exchanges two blocks, each from its first to its last index; they may be of different length, but not overlap.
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
  static_cast<void>(list.at(static_cast<std::size_t>(baseFirst)));  // throws below 0
  if (baseSecond < baseFirst || destinationFirst <= baseSecond || destinationSecond < destinationFirst) {
    return base::LogError("Can't swap index range, the ranges overlap or are turned round");
  }
  const auto first = list.begin() + baseFirst, behind = list.begin() + destinationSecond + 1;
  const auto between = std::rotate(first, list.begin() + destinationFirst, behind);
  std::rotate(between, between + (baseSecond - baseFirst + 1), behind);
}

// Moves so many items from the end to the front, or, when the offset is negative, from the front to the end.
template <class T>
void Shift(std::vector<T>& list, int offset) {
  const int count = static_cast<int>(list.size());
  if (offset >= count || offset <= -count) {
    return base::LogError("Can't shift, the list does not have enough elements");
  }
  std::ranges::rotate(list, list.begin() + (offset > 0 ? count - offset : -offset));
}

}  // namespace game
