/*
 * Converts values whose type is known only at run time, and keeps the list of published types for
 * the whole program. ToBool falls back on ToReal, and ToReal on ToWhole, so a value that none of
 * them can convert ends in a FormatError. Types::Add fills the list and the lookups read it, so a
 * class must be published before it can be found.
 */
#include "spare/common/Types.h"

#include <cmath>
#include <map>
#include <memory>

#include "base/Letters.h"
#include "base/ParseNumber.h"
#include "spare/common/Reflection.h"

namespace game {

[[noreturn]] static void Refuse(const Value& value, const char* wanted) {
  throw FormatError(Format("The value is not a {}: \"{}\"", wanted, value.ToString()));
}

bool Value::ToBool() const {
  if (const auto* const truth = std::get_if<bool>(this)) return *truth;
  if (const auto* const text = std::get_if<std::string>(this)) {
    // The text " TRUE " gives true, but the text "1" is refused, although the number 1 counts as
    // true.
    const std::string word = ToLower(std::string(Trim(*text)));
    if (word != "true" && word != "false") Refuse(*this, "truth value");
    return word == "true";
  }
  return ToReal() != 0;
}

std::int64_t Value::ToWhole() const {
  if (const auto* const number = std::get_if<std::int64_t>(this)) return *number;
  if (const auto* const truth = std::get_if<bool>(this)) return *truth;
  if (const auto* const number = std::get_if<double>(this)) {
    // Halves go to the even neighbour in the default rounding mode: 2.5 gives 2, and 3.5 gives 4.
    const double rounded = std::nearbyint(*number);
    // The negated comparison also refuses NaN. Casting a number outside the 64-bit range would be
    // undefined behaviour.
    if (!(std::abs(rounded) < 0x1p63)) Refuse(*this, "whole number");
    return static_cast<std::int64_t>(rounded);
  }
  const auto* const text = std::get_if<std::string>(this);
  const auto number = text ? base::ParseWhole(*text) : std::nullopt;
  if (!number) Refuse(*this, "whole number");
  return *number;
}

double Value::ToReal() const {
  if (const auto* const number = std::get_if<double>(this)) return *number;
  const auto* const text = std::get_if<std::string>(this);
  // Bools and whole numbers are converted there; nothing, lists and objects are refused there.
  if (!text) return static_cast<double>(ToWhole());
  const auto number = base::ParseNumber(*text);
  if (!number) Refuse(*this, "number");
  return *number;
}

std::string Value::ToString() const {
  if (const auto* const truth = std::get_if<bool>(this)) return *truth ? "true" : "false";
  if (const auto* const number = std::get_if<std::int64_t>(this)) return std::to_string(*number);
  if (const auto* const number = std::get_if<double>(this)) return Format("{}", *number);
  if (const auto* const text = std::get_if<std::string>(this)) return *text;
  if (const auto* const object = std::get_if<Instance>(this)) return object->type ? object->type->name : "object";
  if (const auto* const list = std::get_if<std::vector<Value>>(this)) {
    std::string all;
    for (const Value& item : *list) all += (all.empty() ? "" : ",") + item.ToString();
    return all;
  }
  return "";
}

Value Value::Keeping(const std::shared_ptr<void>& owner) const {
  Value value = *this;
  // An object that already has an owner keeps it. Only the copy is changed, also inside nested
  // lists.
  if (auto* const object = std::get_if<Instance>(&value); object && !object->kept) object->kept = owner;
  if (auto* const list = std::get_if<std::vector<Value>>(&value)) {
    for (Value& item : *list) item = item.Keeping(owner);
  }
  return value;
}

const Value& Type::Parameter::Fallback() const {
  if (!fallback) throw FormatError("A parameter without a default is missing.");
  return *fallback;
}

const Type::Member* Type::Find(const std::string& member) const {
  const auto found = std::ranges::find(members, member, &Member::name);
  return found == members.end() ? nullptr : &*found;
}

// ---- the list of types ----

static std::map<std::type_index, std::unique_ptr<Type>>& All() {
  // The map is created at the first use and never destroyed, so static objects can use it while
  // the program starts or ends.
  static auto& all = *new std::map<std::type_index, std::unique_ptr<Type>>;
  return all;
}

Type& Types::Add(std::type_index type, const std::string& name, const std::string& library) {
  std::unique_ptr<Type>& added = All()[type];
  // A repeated Add overwrites the same Type, so pointers to it stay valid, but its members must be
  // published again.
  if (!added) added = std::make_unique<Type>();
  *added = Type{.name = name, .library = library, .members = {}, .find = {}};
  return *added;
}
const Type* Types::Find(std::type_index type) {
  const auto found = All().find(type);
  return found == All().end() ? nullptr : found->second.get();
}
static bool IsCalled(const Type& type, const std::string& name) {
  return type.name == name || Format(Reflection::TypeFullNameTemplate, type.name, type.library) == name;
}
const Type* Types::Find(const std::string& name) {
  for (const auto& [id, type] : All()) {
    if (IsCalled(*type, name)) return type.get();
  }
  return nullptr;
}
Instance Types::FindComponent(const GameObject& object, const std::string& className) {
  // The object itself is tried with all types before anything below it. "Counter" matches
  // "Game.Counter", but not "Game.BigCounter", because of the dot.
  for (const bool below : {false, true}) {
    for (const auto& [id, type] : All()) {
      if (!type->find || !(IsCalled(*type, className) || type->name.ends_with("." + className))) continue;
      if (const Instance found = type->find(object, below); found.object) return found;
    }
  }
  return {};
}

}  // namespace game
