#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"
#include "spare/common/Types.h"

namespace game {

// Accesses published members (see Types.h) of classes, objects and components by their names. Returns false or an empty
// value if something does not exist. Throws if a value does not fit, and passes on exceptions of called methods. Logs
// calls if `LogEnabled` is true.
class Reflection {
 public:
  // The full name of a class: {0} is its name, {1} its library.
  static constexpr const char* TypeFullNameTemplate = "{0}, {1}, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
  inline static bool LogEnabled = false;

  struct Arguments {  // Missing arguments are left out, and later ones take their places.
    Value arg0 = {}, arg1 = {}, arg2 = {}, arg3 = {}, arg4 = {};
  };

  static const Type::Member* GetMemberInfo(const Type* type, const std::string& name);
  static std::vector<Value> GetParameterList(const std::vector<Type::Parameter>& parameters,
                                             const std::vector<Value>& arguments);
  // Follows a path of members and methods, such as "Wallet.Coins" or "Ring(3).Angle". Skips names that do not exist,
  // and continues with the next name.
  static Value GetValueFromPath(Value value, const std::string& path);

  // ---- members of a class; the class is given as a type, by its name, or by its name and library ----

  static Value CallStaticClassMethod(const Type* type, const std::string& method, const Arguments& arguments);
  static Value CallStaticClassMethod(const std::string& className, const std::string& method,
                                     const Arguments& arguments);
  static Value CallOstraStaticClassMethod(const std::string& library, const std::string& className,
                                          const std::string& method, const Arguments& arguments);
  static bool SetStaticClassMember(const Type* type, const std::string& member, const Value& value);
  static bool SetStaticClassMember(const std::string& className, const std::string& member, const Value& value);
  static bool SetOstraStaticClassMember(const std::string& library, const std::string& className,
                                        const std::string& member, const Value& value);
  static Value GetStaticClassMember(const Type* type, const std::string& member);
  static Value GetStaticClassMember(const std::string& className, const std::string& member);
  static Value GetOstraStaticClassMember(const std::string& library, const std::string& className,
                                         const std::string& member);

  // ---- members of an object; the value of a list can also be a text with commas ----

  static bool SetInstanceMember(const Instance& object, const std::string& member, const Value& value);

  // ---- members of a component on the object, or on an object below it ----

  static bool SetSceneObjectComponentMember(const Ref<GameObject>& object, const std::string& component,
                                            const std::string& member, const Value& value);
  static bool SetSceneObjectComponentMemberWithName(const std::string& name, const std::string& component,
                                                    const std::string& member, const Value& value);
  static bool SetSceneObjectComponentMemberWithTag(const std::string& tag, const std::string& component,
                                                   const std::string& member, const Value& value);
  static Value GetSceneObjectComponentMember(const Ref<GameObject>& object, const std::string& component,
                                             const std::string& path);
  static Value GetSceneObjectComponentMemberWithName(const std::string& name, const std::string& component,
                                                     const std::string& path);
  static Value GetSceneObjectComponentMemberWithTag(const std::string& tag, const std::string& component,
                                                    const std::string& path);
  static Value CallSceneObjectComponentMethod(const Ref<GameObject>& object, const std::string& component,
                                              const std::string& method, const Arguments& arguments);
  static Value CallSceneObjectComponentMethodWithName(const std::string& name, const std::string& component,
                                                      const std::string& method, const Arguments& arguments);
  static Value CallSceneObjectComponentMethodWithTag(const std::string& tag, const std::string& component,
                                                     const std::string& method, const Arguments& arguments);

  // ---- the log ----

  static void LogObject(const Instance& object);  // logs all fields and properties, even if the log is disabled
  static void Log(const std::string& text);
  static void LogWarning(const std::string& text);
  static void LogError(const std::string& text);
};

}  // namespace game
