/*
 * Reads, writes and calls published members that are given by name. A class name, scene object
 * name or tag is first resolved to a Type or an Instance, and GetMemberInfo then looks up the
 * member in it. IsMethod or IsValue checks the kind of the member before Call, Write or its read
 * function uses it. Values are converted to the type of the member or parameter on the way in. The
 * functions keep no state between calls apart from the switch `LogEnabled`, so each call repeats
 * its lookup.
 */
#include "spare/common/Reflection.h"

#include "base/Letters.h"
#include "base/Log.h"
#include "engine/scene/Transform.h"

namespace game {

// This function and the two below are silent while `LogEnabled` is false, errors included. A
// failed lookup then shows only in the returned value.
void Reflection::Log(const std::string& text) {
  if (LogEnabled) base::Log(LogLevel::Info, text);
}
void Reflection::LogWarning(const std::string& text) {
  if (LogEnabled) base::Log(LogLevel::Warning, text);
}
void Reflection::LogError(const std::string& text) {
  if (LogEnabled) base::Log(LogLevel::Error, text);
}

// ---- members ----

static bool IsMethod(const Type::Member* member) { return member && member->kind == Type::Kind::Method; }
// Everything that is not a method counts as a value. Both checks accept null, so the result of a
// lookup can be passed in directly.
static bool IsValue(const Type::Member* member) { return member && member->kind != Type::Kind::Method; }
// The messages about failures also use this for a type that was not found, so null gives an empty
// name.
static std::string NameOf(const Type* type) { return type ? type->name : ""; }
// Keeps empty parts and returns at least one part: "a,,b" gives "a", "" and "b", and an empty text
// gives one empty part.
static std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts(1);
  for (const char letter : text) {
    if (letter == separator) {
      parts.emplace_back();
    } else {
      parts.back() += letter;
    }
  }
  return parts;
}

// Writes the value and returns it as it was written.
static Value Write(const Type::Member& member, void* object, Value value) {
  // An empty value means that there is nothing to write, so a member cannot be cleared this way.
  // This check comes first, so an empty value for a read-only property throws ArgumentNullError.
  if (value.IsNone()) throw ArgumentNullError("memberValue");
  if (!member.write) throw InvalidOperation("This property can only be read: " + member.name);
  // Converted before the write, so a value that does not fit throws while the member still has its
  // old value. The callers log the converted value.
  value = member.convert(value);
  member.write(object, value);
  return value;
}

// Accepts a null type and an empty name, so callers can pass on a failed class or component lookup
// and check only the result of this function.
const Type::Member* Reflection::GetMemberInfo(const Type* type, const std::string& name) {
  return type && !name.empty() ? type->Find(name) : nullptr;
}

// Drops empty values, converts the others in order and fills the rest with the fallbacks of the
// parameters. For two parameters and the arguments (empty, 5, empty), the 5 goes to the first
// parameter and the second gets its fallback. Arguments beyond the last parameter stay in the list
// unconverted.
std::vector<Value> Reflection::GetParameterList(const std::vector<Type::Parameter>& parameters,
                                                const std::vector<Value>& arguments) {
  std::vector<Value> list;
  std::ranges::copy_if(arguments, std::back_inserter(list), [](const Value& value) { return !value.IsNone(); });
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    if (i < list.size()) {
      list[i] = parameters[i].convert(list[i]);
    } else {
      // The list grows by one in each such step, so its size stays equal to the number of
      // parameters handled so far.
      list.push_back(parameters[i].Fallback());
    }
  }
  return list;
}

// `object` is null for a static method. The five arguments are passed on in order, and
// GetParameterList removes the unused ones.
static Value Call(const Type::Member& method, void* object, const Reflection::Arguments& arguments) {
  const auto& [a, b, c, d, e] = arguments;
  return method.call(object, Reflection::GetParameterList(method.parameters, {a, b, c, d, e}));
}

// Calls a method from a text such as "Ring(3, 4)". Ignores empty arguments, but not arguments that consist of spaces.
static Value CallFromText(const Instance& object, const std::string& step) {
  // The caller has checked that the step contains both brackets, so `open` is a valid position.
  const std::size_t open = step.find('(');
  const Type::Member* const method = Reflection::GetMemberInfo(object.type, step.substr(0, open));
  // Returning the object itself lets the path continue from the same place, as if this step were
  // not there.
  if (!IsMethod(method)) return object;
  // Takes the text between the opening bracket and the last character. For "Ring(3, 4)", `open` is
  // 4 and the size 10, so 4 characters are taken from position 5: "3, 4". The maximum keeps the
  // unsigned length from going below 0 if the bracket is the last character.
  std::vector<std::string> pieces = Split(step.substr(open + 1, std::max(step.size(), open + 2) - open - 2), ',');
  // "Ring()" gives one empty piece. Without this line, the first parameter would be converted from
  // an empty text instead of getting its fallback.
  std::erase(pieces, "");
  std::vector<Value> arguments;
  for (const Type::Parameter& parameter : method->parameters) {
    // One argument is added for each parameter, so `next` is also the index of the parameter.
    // Pieces beyond the last parameter are ignored. Trimming turns the " 4" of "Ring(3, 4)" into
    // "4".
    const std::size_t next = arguments.size();
    arguments.push_back(next < pieces.size() ? parameter.convert(std::string(Trim(pieces[next])))
                                             : parameter.Fallback());
  }
  return method->call(object.object, arguments);
}

// Replaces `value` step by step: for "Wallet.Coins" it becomes the wallet and then its coins. An
// empty path has one step with an empty name, which is skipped, so the value itself is returned.
Value Reflection::GetValueFromPath(Value value, const std::string& path) {
  for (const std::string& step : Split(std::string(Trim(path)), '.')) {
    // Nothing can be read from an empty value, so the rest of the path is dropped.
    if (value.IsNone()) return value;
    const auto* const object = std::get_if<Instance>(&value);
    // Values such as numbers and texts have no members here. The remaining steps have no effect,
    // and the value is returned as it is.
    if (!object) continue;
    if (step.find('(') == step.npos) {
      const Type::Member* const member = GetMemberInfo(object->type, step);
      // `object` points into `value`, so it must not be used after this assignment. The right side
      // is complete before the old value is replaced. `kept` is handed on from step to step.
      if (IsValue(member)) value = member->read(object->object).Keeping(object->kept);
    } else if (step.find(')') != step.npos) {
      // A step with an opening but no closing bracket does not get here and is skipped.
      value = CallFromText(*object, step).Keeping(object->kept);
    }
  }
  return value;
}

// ---- of a class ----

static const Type* Find(const std::string& library, const std::string& className) {
  // Builds the full name from the class and its library. The result goes through GetMemberInfo,
  // which handles null.
  return Types::Find(Format(Reflection::TypeFullNameTemplate, className, library));
}

// A field or property with this name counts as a failure, just like a missing class or method. An
// exception of the method leaves this function before the second message, so that message appears
// only for calls that have returned.
Value Reflection::CallStaticClassMethod(const Type* type, const std::string& method, const Arguments& arguments) {
  const auto& [a, b, c, d, e] = arguments;
  const Type::Member* const member = GetMemberInfo(type, method);
  if (!IsMethod(member)) {
    LogWarning(
        Format("[Reflection.CallStaticClassMethod] failed, classType: {0}, methodName: {1}, arg0: {2}, "
               "arg1: {3}, arg2: {4}, arg3: {5}, arg4: {6}",
               NameOf(type), method, a.ToString(), b.ToString(), c.ToString(), d.ToString(), e.ToString()));
    return {};
  }
  const Value result = Call(*member, nullptr, arguments);
  Log(Format(
      "[Reflection.CallStaticClassMethod] classType: {0}, methodName: {1}, arg0: {2}, arg1: {3}, arg2: {4}, "
      "arg3: {5}, arg4: {6}, returnValue: {7}",
      NameOf(type), method, a.ToString(), b.ToString(), c.ToString(), d.ToString(), e.ToString(), result.ToString()));
  return result;
}
Value Reflection::CallStaticClassMethod(const std::string& className, const std::string& method,
                                        const Arguments& arguments) {
  return CallStaticClassMethod(Types::Find(className), method, arguments);
}
Value Reflection::CallOstraStaticClassMethod(const std::string& library, const std::string& className,
                                             const std::string& method, const Arguments& arguments) {
  return CallStaticClassMethod(Find(library, className), method, arguments);
}

// False means that the class or member does not exist, or that the member is a method. An empty
// value or a read-only property throws in Write instead.
bool Reflection::SetStaticClassMember(const Type* type, const std::string& member, const Value& value) {
  const Type::Member* const found = GetMemberInfo(type, member);
  if (!IsValue(found)) {
    LogWarning(Format("[Reflection.SetStaticClassMember] failed, classType: {0}, memberName: {1}, memberValue: {2}",
                      NameOf(type), member, value.ToString()));
    return false;
  }
  const Value written = Write(*found, nullptr, value);
  Log(Format("[Reflection.SetStaticClassMember] classType: {0}, memberName: {1}, memberValue: {2}", NameOf(type),
             member, written.ToString()));
  return true;
}
bool Reflection::SetStaticClassMember(const std::string& className, const std::string& member, const Value& value) {
  return SetStaticClassMember(Types::Find(className), member, value);
}
bool Reflection::SetOstraStaticClassMember(const std::string& library, const std::string& className,
                                           const std::string& member, const Value& value) {
  return SetStaticClassMember(Find(library, className), member, value);
}

// An empty result can also be the value of the member itself. Only the warning tells this from a
// failed lookup.
Value Reflection::GetStaticClassMember(const Type* type, const std::string& member) {
  const Type::Member* const found = GetMemberInfo(type, member);
  if (!IsValue(found)) {
    LogWarning(
        Format("[Reflection.GetStaticClassMember] failed, classType: {0}, memberName: {1}", NameOf(type), member));
    return {};
  }
  const Value value = found->read(nullptr);
  Log(Format("[Reflection.GetStaticClassMember] classType: {0}, memberName: {1}, memberValue: {2}", NameOf(type),
             member, value.ToString()));
  return value;
}
Value Reflection::GetStaticClassMember(const std::string& className, const std::string& member) {
  return GetStaticClassMember(Types::Find(className), member);
}
Value Reflection::GetOstraStaticClassMember(const std::string& library, const std::string& className,
                                            const std::string& member) {
  return GetStaticClassMember(Find(library, className), member);
}

// ---- of an object ----

bool Reflection::SetInstanceMember(const Instance& object, const std::string& member, const Value& value) {
  const Type::Member* const found = GetMemberInfo(object.type, member);
  // Fails without a warning, unlike the setters for classes and components.
  if (!IsValue(found)) return false;
  const auto* const text = std::get_if<std::string>(&value);
  Value wanted = value;
  // For a list, "1,2,3" becomes a list of three texts, which Write then converts. The pieces keep
  // their spaces, and an empty text gives a list with one empty text, not an empty list.
  if (text && found->isList) {
    const std::vector<std::string> pieces = Split(*text, ',');
    wanted = std::vector<Value>(pieces.begin(), pieces.end());
  }
  const Value written = Write(*found, object.object, wanted);
  Log(Format("[Reflection.SetInstanceMember] instanceType: {0}, memberName: {1}, memberValue: {2}", NameOf(object.type),
             member, written.ToString()));
  return true;
}

// ---- of a component ----

static Instance FindComponent(const Ref<GameObject>& object, const std::string& component) {
  // For a missing object, the callers rely on the empty Instance to lead them into their failure
  // branch before they use the object.
  return object ? Types::FindComponent(*object, component) : Instance();
}

// Compares the name or tag of each object through its Transform and returns the first match. If
// several objects share the text, the order of All decides. The search runs anew for each call, so
// its cost grows with the number of objects.
static Ref<GameObject> FindObject(const std::string& text, const std::string& (GameObject::*property)() const) {
  for (const Ref<Transform>& place : All<Transform>()) {
    if ((place->Object().*property)() == text) return place->Object();
  }
  return nullptr;
}
static Ref<GameObject> WithName(const std::string& name) { return FindObject(name, &GameObject::Name); }
static Ref<GameObject> WithTag(const std::string& tag) { return FindObject(tag, &GameObject::Tag); }

bool Reflection::SetSceneObjectComponentMember(const Ref<GameObject>& object, const std::string& component,
                                               const std::string& member, const Value& value) {
  const Instance found = FindComponent(object, component);
  const Type::Member* const info = GetMemberInfo(found.type, member);
  // A null object, a missing component and an unsuitable member all end here. The code below can
  // therefore use `object` without a check.
  if (!IsValue(info)) {
    LogWarning(
        Format("[Reflection.SetSceneObjectComponentMember] failed, componentType: {0}, memberName: {1}, "
               "memberValue: {2}",
               component, member, value.ToString()));
    return false;
  }
  const std::string name = object->Name();  // copied, since the property may destroy the object
  const Value written = Write(*info, found.object, value);
  Log(
      Format("[Reflection.SetSceneObjectComponentMember] sceneObject: {0}, componentType: {1}, memberName: {2}, "
             "memberValue: {3}",
             name, component, member, written.ToString()));
  return true;
}
// If no object has this name, the result is false without a warning, since the function that logs
// is not reached.
bool Reflection::SetSceneObjectComponentMemberWithName(const std::string& name, const std::string& component,
                                                       const std::string& member, const Value& value) {
  const Ref<GameObject> object = WithName(name);
  return object && SetSceneObjectComponentMember(object, component, member, value);
}
bool Reflection::SetSceneObjectComponentMemberWithTag(const std::string& tag, const std::string& component,
                                                      const std::string& member, const Value& value) {
  const Ref<GameObject> object = WithTag(tag);
  return object && SetSceneObjectComponentMember(object, component, member, value);
}

Value Reflection::GetSceneObjectComponentMember(const Ref<GameObject>& object, const std::string& component,
                                                const std::string& path) {
  const Instance found = FindComponent(object, component);
  // Only a missing object or component is a failure here. Unknown names in the path are skipped by
  // GetValueFromPath, so a single wrong name returns the component itself.
  if (!found.object) {
    LogWarning(Format("[Reflection.GetSceneObjectComponentMember] failed, componentType: {0}, memberName: {1}",
                      component, path));
    return {};
  }
  const std::string name = object->Name();  // copied, since a method in the path may destroy the object
  const Value value = GetValueFromPath(found, path);
  Log(
      Format("[Reflection.GetSceneObjectComponentMember] sceneObject: {0}, componentType: {1}, memberName: {2}, "
             "memberValue: {3}",
             name, component, path, value.ToString()));
  return value;
}
Value Reflection::GetSceneObjectComponentMemberWithName(const std::string& name, const std::string& component,
                                                        const std::string& path) {
  // The Ref is held in a local variable during the access, and an unknown name gives an empty
  // value without a warning.
  const Ref<GameObject> object = WithName(name);
  return object ? GetSceneObjectComponentMember(object, component, path) : Value();
}
Value Reflection::GetSceneObjectComponentMemberWithTag(const std::string& tag, const std::string& component,
                                                       const std::string& path) {
  const Ref<GameObject> object = WithTag(tag);
  return object ? GetSceneObjectComponentMember(object, component, path) : Value();
}

Value Reflection::CallSceneObjectComponentMethod(const Ref<GameObject>& object, const std::string& component,
                                                 const std::string& method, const Arguments& arguments) {
  const auto& [a, b, c, d, e] = arguments;
  const Instance found = FindComponent(object, component);
  const Type::Member* const info = GetMemberInfo(found.type, method);
  // As in the setter, this also catches a null object, so `object->Name()` below is valid.
  if (!IsMethod(info)) {
    LogWarning(
        Format("[Reflection.CallSceneObjectComponentMethod] failed, componentType: {0}, methodName: {1}, "
               "arg0: {2}, arg1: {3}, arg2: {4}, arg3: {5}, arg4: {6}",
               component, method, a.ToString(), b.ToString(), c.ToString(), d.ToString(), e.ToString()));
    return {};
  }
  const std::string name = object->Name();  // copied, since the method may destroy the object
  const Value result = Call(*info, found.object, arguments);
  Log(
      Format("[Reflection.CallSceneObjectComponentMethod] sceneObject: {0}, componentType: {1}, methodName: {2}, "
             "arg0: {3}, arg1: {4}, arg2: {5}, arg3: {6}, arg4: {7}, returnValue: {8}",
             name, component, method, a.ToString(), b.ToString(), c.ToString(), d.ToString(), e.ToString(),
             result.ToString()));
  return result;
}
Value Reflection::CallSceneObjectComponentMethodWithName(const std::string& name, const std::string& component,
                                                         const std::string& method, const Arguments& arguments) {
  const Ref<GameObject> object = WithName(name);
  return object ? CallSceneObjectComponentMethod(object, component, method, arguments) : Value();
}
Value Reflection::CallSceneObjectComponentMethodWithTag(const std::string& tag, const std::string& component,
                                                        const std::string& method, const Arguments& arguments) {
  const Ref<GameObject> object = WithTag(tag);
  return object ? CallSceneObjectComponentMethod(object, component, method, arguments) : Value();
}

// Methods are left out, since they would have to be called to give a value. Reading a property can
// run its code, so logging an object may have effects of its own.
void Reflection::LogObject(const Instance& object) {
  if (!object.type) return;
  for (const Type::Member& member : object.type->members) {
    if (!IsValue(&member)) continue;
    const Value value = GetValueFromPath(object, member.name);
    base::LogInfo("{0}:{1}", member.name, value.IsNone() ? "null" : value.ToString());
  }
}

}  // namespace game
