#pragma once
#include <string>
#include <vector>

#include "game/Game.h"
#include "game/kits/spare/Types.h"

namespace game {

// Reaches published members by texts: those of classes, of objects, and of components that are known by the names of
// their objects. What does not exist gives false or nothing, and a warning while the log is enabled; a value that does
// not fit, and what a called method throws, reaches the caller.
class Reflection {
 public:
  static constexpr const char* TypeFullNameTemplate =
      "{0}, {1}, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";  // a class and its library
  inline static bool LogEnabled = false;

  struct Arguments {  // absent ones are left out, and later ones move forward
    Value arg0 = {}, arg1 = {}, arg2 = {}, arg3 = {}, arg4 = {};
  };

  static const Type::Member* GetMemberInfo(const Type* type, const std::string& name);
  static std::vector<Value> GetParameterList(const std::vector<Type::Parameter>& parameters,
                                             const std::vector<Value>& arguments);
  // Goes along members and methods, such as "Wallet.Coins" or "Ring(3).Angle". Names that do not exist are passed over.
  static Value GetValueFromPath(Value value, const std::string& path);

  // ---- of a class, by itself, its name, or its name and library ----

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

  // ---- of an object: lists also take a text with commas ----

  static bool SetInstanceMember(const Instance& object, const std::string& member, const Value& value);

  // ---- of a component: on the object, or else below it ----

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

  static void LogObject(const Instance& object);  // all its fields and properties, whether enabled or not
  static void Log(const std::string& text);
  static void LogWarning(const std::string& text);
  static void LogError(const std::string& text);
};

}  // namespace game
