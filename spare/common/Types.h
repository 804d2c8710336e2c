#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <variant>
#include <vector>

#include "base/Errors.h"
#include "base/Record.h"
#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "game/common/Game.h"

// Makes members of classes accessible by their names. Each class publishes its members once:
//
//   Types::Add<Counter>("Game.Counter")
//       .Field("step", &Counter::step)
//       .Property("Total", &Counter::Total, &Counter::SetTotal)
//       .Method("Add", &Counter::Add, {1})             // default values of the last parameters
//       .Field("latest", &latestCounter);              // static: needs no object
//
// Inherited members must be published again for the derived class.
namespace game {
class Type;

// A value whose type is known only at run time: nothing, a bool, a number, a text, a list of values, or an object of a
// published class. The object must live as long as the value is used. Enumerators are stored as their names, or as
// numbers if they have no names.
struct Instance {
  void* object = nullptr;
  const Type* type = nullptr;
  std::shared_ptr<void> kept = nullptr;  // owns an object that a method has created as its result
  bool operator==(const Instance& other) const { return object == other.object && type == other.type; }
};
class Value;
using ValueKinds = std::variant<std::monostate, bool, std::int64_t, double, std::string, std::vector<Value>, Instance>;
class Value : public ValueKinds {
 public:
  Value() = default;
  Value(bool truth) : ValueKinds(truth) {}
  Value(std::integral auto number) : ValueKinds(static_cast<std::int64_t>(number)) {}
  Value(double number) : ValueKinds(number) {}
  Value(float number) : Value(std::stod(base::Format("{}", number))) {}  // converts to 0.1, not to 0.10000000149011612
  Value(std::string text) : ValueKinds(std::move(text)) {}
  Value(std::string_view text) : ValueKinds(std::string(text)) {}
  Value(const char* text) : ValueKinds(std::string(text)) {}
  Value(std::vector<Value> list) : ValueKinds(std::move(list)) {}
  Value(Instance object) : ValueKinds(object) {}
  Value(const void*) = delete;  // would be converted to bool; use Of for objects

  bool IsNone() const { return index() == 0; }
  template <class T>
  static Value Of(T& thing);  // also accepts an object of a published class
  template <class T>
  T As() const;                  // converts between bools, numbers and texts; throws if that is impossible
  std::string ToString() const;  // returns an empty text for nothing
  Value Keeping(const std::shared_ptr<void>& owner) const;  // returns the same value, whose objects keep `owner` alive

 private:
  bool ToBool() const;
  std::int64_t ToWhole() const;
  double ToReal() const;
  template <class T>
  T& ToObject() const;
};

class Type {
 public:
  enum class Kind { Field, Property, Method };
  struct Parameter {
    std::optional<Value> fallback;               // default value; if unset, the argument is required
    std::function<Value(const Value&)> convert;  // converts a value to the type of the parameter
    const Value& Fallback() const;
  };
  struct Member {
    std::string name;
    Kind kind = Kind::Field;
    bool isList = false;
    std::function<Value(void* object)> read;
    std::function<void(void* object, const Value& value)> write;
    std::function<Value(const Value&)> convert;
    std::vector<Parameter> parameters;
    std::function<Value(void* object, const std::vector<Value>& arguments)> call;
  };

  std::string name;  // includes the namespace
  std::string library;
  std::vector<Member> members;  // if two members have the same name, the first is used
  // Returns the component of the object itself, or, with `below`, the first active one on the objects below it.
  std::function<Instance(const GameObject& object, bool below)> find;

  const Member* Find(const std::string& member) const;
};

template <class T>
class TypeBuilder {
 public:
  explicit TypeBuilder(Type& type) : type_(type) {}

  template <class M>
  TypeBuilder& Field(const char* name, M member) {  // `member` is a pointer to a member or to a variable
    const auto reach = [member](void* object) -> auto& {
      if constexpr (std::is_member_pointer_v<M>) {
        return std::invoke(member, Object(object));
      } else {
        return *member;
      }
    };
    using V = Taken<decltype(reach(nullptr))>;
    Type::Member& added = Add<V>(name, Type::Kind::Field);
    added.read = [reach](void* object) { return Value::Of(reach(object)); };
    if constexpr (std::is_assignable_v<decltype(reach(nullptr)), V>) {
      added.write = [reach](void* object, const Value& value) { reach(object) = value.As<V>(); };
    }
    return *this;
  }

  template <class Get>
  TypeBuilder& Property(const char* name, Get get) {
    using V = Argument<decltype(Call(get, nullptr))>;
    Add<V>(name, Type::Kind::Property).read = [get](void* object) { return Answer(Call(get, object)); };
    return *this;
  }
  template <class Get, class Set>
  TypeBuilder& Property(const char* name, Get get, Set set) {
    Property(name, get);
    using V = Argument<decltype(Call(get, nullptr))>;
    type_.members.back().write = [set](void* object, const Value& value) { Call(set, object, value.As<V>()); };
    return *this;
  }

  template <class R, class C, class... A>
  TypeBuilder& Method(const char* name, R (C::*method)(A...), std::vector<Value> defaults = {}) {
    return AddMethod<A...>(name, method, std::move(defaults));
  }
  template <class R, class C, class... A>
  TypeBuilder& Method(const char* name, R (C::*method)(A...) const, std::vector<Value> defaults = {}) {
    return AddMethod<A...>(name, method, std::move(defaults));
  }
  template <class R, class... A>
  TypeBuilder& Method(const char* name, R (*function)(A...), std::vector<Value> defaults = {}) {
    return AddMethod<A...>(name, function, std::move(defaults));
  }

 private:
  // Objects that cannot be copied are passed by reference.
  template <class A>
  using Taken = std::conditional_t<std::is_copy_constructible_v<std::remove_cvref_t<A>>, std::remove_cvref_t<A>, A>;
  // A parameter of type string_view gets a string that lives until the call has ended.
  template <class A>
  using Argument = std::conditional_t<std::is_same_v<std::remove_cvref_t<A>, std::string_view>, std::string, Taken<A>>;

  static T& Object(void* object) {
    if (!object) throw base::InvalidOperation("This member can only be used with an object.");
    return *static_cast<T*>(object);
  }
  template <class F, class... A>
  static decltype(auto) Call(F function, void* object, A&&... arguments) {
    if constexpr (std::is_member_pointer_v<F>) {
      return std::invoke(function, Object(object), std::forward<A>(arguments)...);
    } else {
      return function(std::forward<A>(arguments)...);
    }
  }
  template <class R>
  static Value Answer(R&& result) {
    if constexpr (std::is_lvalue_reference_v<R>) {
      return Value::Of(result);
    } else {
      const auto kept = std::make_shared<R>(std::move(result));
      return Value::Of(*kept).Keeping(kept);
    }
  }
  template <class V>
  static Value Convert(const Value& value) {
    return Answer(value.As<V>());
  }
  template <class V>
  Type::Member& Add(const char* name, Type::Kind kind) {
    Type::Member& added = type_.members.emplace_back();
    added.name = name;
    added.kind = kind;
    added.isList = requires(V list) { list.push_back(list[0]); } && !std::is_same_v<V, std::string>;
    added.convert = Convert<V>;
    return added;
  }
  template <class... A, class F>
  TypeBuilder& AddMethod(const char* name, F function, std::vector<Value> defaults) {
    Type::Member& added = type_.members.emplace_back();
    added.name = name;
    added.kind = Type::Kind::Method;
    added.parameters = {Type::Parameter{{}, Convert<Argument<A>>}...};
    for (auto at = added.parameters.rbegin(); !defaults.empty() && at != added.parameters.rend(); ++at) {
      at->fallback = std::move(defaults.back());
      defaults.pop_back();
    }
    added.call = [function](void* object, const std::vector<Value>& arguments) {
      if (arguments.size() != sizeof...(A)) throw base::ArgumentError("Parameter count mismatch.", "arguments");
      return [&]<std::size_t... i>(std::index_sequence<i...>) -> Value {
        if constexpr (std::is_void_v<decltype(Call(function, object, arguments[i].template As<Argument<A>>()...))>) {
          Call(function, object, arguments[i].template As<Argument<A>>()...);
          return {};
        } else {
          return Answer(Call(function, object, arguments[i].template As<Argument<A>>()...));
        }
      }(std::index_sequence_for<A...>());
    };
    return *this;
  }

  Type& type_;
};

class Types {
 public:
  template <class T>
  static TypeBuilder<T> Add(const std::string& name, const std::string& library = "Game") {
    Type& type = Add(typeid(T), name, library);
    if constexpr (std::is_base_of_v<Component, T>) {
      type.find = [](const GameObject& object, bool below) {
        if (!below) {
          const Ref<T> own = object.Get<T>();
          return own ? Of(*own) : Instance();
        }
        for (const Ref<T>& found : object.FindAllBelow<T>()) {
          if (found->Object().IsActiveInScene()) return Of(*found);
        }
        return Instance();
      };
    }
    return TypeBuilder<T>(type);
  }
  // `name`: "Game.Counter", or the same with the `library` of Add, in the form of Reflection::TypeFullNameTemplate.
  static const Type* Find(const std::string& name);
  static const Type* Find(std::type_index type);
  // Searches on the object, then on the active objects below it. The name of the class may lack its namespace.
  static Instance FindComponent(const GameObject& object, const std::string& className);

  template <class T>
  static Instance Of(T& object) {  // uses the dynamic type of the object if it is published
    if constexpr (std::is_polymorphic_v<T>) {
      if (const Type* const own = Find(typeid(object))) {
        return {const_cast<void*>(dynamic_cast<const void*>(&object)), own};
      }
    }
    return {const_cast<void*>(static_cast<const void*>(&object)), Find(typeid(T))};
  }

 private:
  static Type& Add(std::type_index type, const std::string& name, const std::string& library);
};

// ---- implementation ----

template <class T>
Value Value::Of(T& thing) {
  using V = std::remove_cvref_t<T>;
  if constexpr (requires { NamesOf(thing); }) {
    return base::NameOf(thing);
  } else if constexpr (std::is_enum_v<V>) {
    return static_cast<std::int64_t>(thing);
  } else if constexpr (std::is_constructible_v<Value, V> && !std::is_pointer_v<V>) {
    return Value(thing);
  } else if constexpr (std::is_convertible_v<V, const char*>) {
    return thing ? Value(thing) : Value();
  } else if constexpr (requires { thing.push_back(thing[0]); }) {
    std::vector<Value> list;
    for (auto&& item : thing) list.push_back(Of(item));
    return list;
  } else if constexpr (requires { *thing; }) {  // a pointer or a Ref
    return thing ? Of(*thing) : Value();
  } else {
    return Types::Of(thing);
  }
}

template <class T>
T Value::As() const {
  if constexpr (std::is_reference_v<T>) {
    return ToObject<std::remove_cvref_t<T>>();
  } else if constexpr (std::is_same_v<T, Value>) {
    return *this;
  } else if constexpr (std::is_same_v<T, bool>) {
    return ToBool();
  } else if constexpr (std::is_enum_v<T>) {
    if constexpr (requires { NamesOf(T()); }) {
      for (const auto& [name, number] : NamesOf(T()).entries) {
        if (ToString() == name) return static_cast<T>(number);
      }
    }
    return static_cast<T>(As<std::underlying_type_t<T>>());
  } else if constexpr (std::is_integral_v<T>) {
    const std::int64_t number = ToWhole();
    if (!std::in_range<T>(number)) throw base::FormatError("The number is too large: " + ToString());
    return static_cast<T>(number);
  } else if constexpr (std::is_floating_point_v<T>) {
    return static_cast<T>(ToReal());
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (IsNone()) throw base::FormatError("The value is empty, not a text.");
    return ToString();
  } else if constexpr (requires(T list) { list.push_back(list[0]); }) {
    const auto* const items = std::get_if<std::vector<Value>>(this);
    if (!items) throw base::FormatError("The value is not a list: " + ToString());
    T list;
    using V = typename T::value_type;
    for (const Value& item : *items) list.push_back(item.IsNone() ? V() : item.As<V>());
    return list;
  } else if constexpr (requires(T optional) { optional.value(); }) {
    return IsNone() ? T() : T(As<typename T::value_type>());
  } else if constexpr (requires(T pointer) { *pointer; }) {
    using V = std::remove_cvref_t<decltype(*std::declval<T&>())>;
    return IsNone() ? T() : T(&ToObject<V>());
  } else {
    return ToObject<T>();
  }
}

template <class T>
T& Value::ToObject() const {
  const auto* const instance = std::get_if<Instance>(this);
  if (!instance || !instance->type || instance->type != Types::Find(typeid(T))) {
    throw base::FormatError("The object has another type: " + ToString());
  }
  return *static_cast<T*>(instance->object);
}

}  // namespace game
