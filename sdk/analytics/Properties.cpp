/*
 * Holds event values and turns them into JSON. Nested properties and lists become text as soon as
 * a Value is built from them, so later changes to the source do not show. Properties searches a
 * vector by name, which preserves the order of entries and keeps names unique.
 */
#include "sdk/analytics/Properties.h"

#include <algorithm>

#include "base/Record.h"

namespace sdk {

Value::Value(std::uint64_t number) {
  // Keeps equal numbers equal: the variant compares the type first, so a uint64 5 must be stored
  // like an int 5.
  if (std::in_range<std::int64_t>(number)) {
    value_ = static_cast<std::int64_t>(number);
  } else {
    value_ = number;
  }
}
Value::Value(const Properties& values) : value_(Json{values.ToJson()}) {}
Value::Value(const std::vector<Properties>& list) {
  std::string json = "[";
  for (const Properties& values : list) json += (json.size() > 1 ? "," : "") + values.ToJson();
  value_ = Json{json + "]"};
}

std::string Value::ToJson() const {
  return std::visit(
      [](const auto& value) -> std::string {
        if constexpr (std::is_same_v<std::decay_t<decltype(value)>, std::monostate>) {
          return "null";
        } else if constexpr (std::is_same_v<std::decay_t<decltype(value)>, Json>) {
          return value.text;
        } else if constexpr (std::is_same_v<std::decay_t<decltype(value)>, std::uint64_t>) {
          return std::to_string(value);
        } else {
          return base::JsonOf(value);
        }
      },
      value_);
}

std::string Value::ToText() const {
  const auto* text = std::get_if<std::string>(&value_);
  return text ? *text : ToJson();
}

Properties::Properties(std::initializer_list<Entry> entries) {
  for (const Entry& entry : entries) (*this)[entry.first] = entry.second;
}

// The reference holds only until another name is added or removed, since the vector may move its
// entries.
Value& Properties::operator[](std::string_view name) {
  const auto found = std::ranges::find(entries_, name, &Entry::first);
  return found != entries_.end() ? found->second : entries_.emplace_back(std::string(name), Value()).second;
}

const Value* Properties::Find(std::string_view name) const {
  const auto found = std::ranges::find(entries_, name, &Entry::first);
  return found != entries_.end() ? &found->second : nullptr;
}

void Properties::Remove(std::string_view name) {
  std::erase_if(entries_, [&](const Entry& entry) { return entry.first == name; });
}

std::string Properties::ToJson() const {
  std::string json = "{";
  for (const auto& [name, value] : entries_) {
    const std::string text = value.ToJson();
    if (text == "null") continue;  // no value, or not finite, as 0.0 / 0
    // Tests the text, not the position, as the first entries may have been skipped.
    if (json.size() > 1) json += ',';
    json += base::JsonOf(name) + ':' + text;
  }
  return json + '}';
}

}  // namespace sdk
