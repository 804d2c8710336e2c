#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace sdk {

class Properties;

// A value of an analytics event: a boolean, a number, a text, named values, a list of those, or nothing.
class Value {
 public:
  Value() = default;
  Value(std::nullptr_t) {}
  Value(bool truth) : value_(truth) {}
  Value(std::integral auto number) : value_(static_cast<std::int64_t>(number)) {}
  Value(std::uint64_t number);
  Value(float number) : value_(number) {}
  Value(double number) : value_(number) {}
  Value(char letter) : value_(std::string(1, letter)) {}
  Value(const char* text) : value_(std::string(text)) {}
  Value(std::string_view text) : value_(std::string(text)) {}
  Value(std::string text) : value_(std::move(text)) {}
  Value(const Properties& values);
  Value(const std::vector<Properties>& list);
  template <class T>
  Value(const std::optional<T>& maybe) {
    if (maybe) *this = Value(*maybe);
  }

  bool IsNone() const { return value_.index() == 0; }
  bool HoldsValues() const { return std::holds_alternative<Json>(value_); }  // a list or named values
  std::string ToJson() const;                                                // "null" if there is no value
  std::string ToText() const;                                                // the same, but texts without quotes
  bool operator==(const Value&) const = default;

 private:
  struct Json {
    std::string text;
    bool operator==(const Json&) const = default;
  };
  std::variant<std::monostate, bool, std::int64_t, std::uint64_t, float, double, std::string, Json> value_;
};

inline Value TextOrNone(const std::string& text) { return text.empty() ? Value() : Value(text); }

// Named values of an event, in the order in which they were added.
//
//   sdk::Properties properties = {{"level", 12}, {"won", true}};
//   properties["score"] = score;
class Properties {
 public:
  using Entry = std::pair<std::string, Value>;
  Properties() = default;
  Properties(std::initializer_list<Entry> entries);

  Value& operator[](std::string_view name);  // adds the name if it is missing
  const Value* Find(std::string_view name) const;
  bool Has(std::string_view name) const { return Find(name) != nullptr; }
  void Remove(std::string_view name);
  void Clear() { entries_.clear(); }
  bool IsEmpty() const { return entries_.empty(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

  std::string ToJson() const;  // omits names without a value

 private:
  std::vector<Entry> entries_;
};

}  // namespace sdk
