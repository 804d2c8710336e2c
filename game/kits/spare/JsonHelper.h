#pragma once
#include <string>
#include <vector>

#include "base/Errors.h"
#include "base/Record.h"

namespace game {

// Records, and lists of them, as JSON files that people read. What is no JSON and what the disk refuses throws.
class JsonHelper {
 public:
  // A list is written as an object with this one member.
  template <class T>
  struct Wrapper {
    std::vector<T> array;
    static const base::Record& Fields() {
      using Self = Wrapper;
      static constexpr base::FieldInfo fields[] = {RECORD_FIELD_ENTRY_(array)};
      static const base::Record record{"Wrapper", nullptr, nullptr, fields};
      return record;
    }
  };

  template <class T>
  static std::string ToJsonArray(const std::vector<T>& array) {
    return base::JsonIndented(base::ToJson(Wrapper<T>{array}));
  }
  template <class T>
  static std::vector<T> FromJsonArray(const std::string& json) {  // of a list alone
    return FromJsonArrayWithWrapper<T>("{ \"array\": " + json + "}");
  }
  template <class T>
  static std::vector<T> FromJsonArrayWithWrapper(const std::string& json) {
    return Parse<Wrapper<T>>(json).array;
  }

  // Appended to a file that has something already, it can no longer be loaded as one value.
  template <class T>
  static void Save(const std::string& filePath, const T& item, bool append = false) {
    Write(filePath, base::JsonIndented(base::JsonOf(item)), append);
  }
  template <class T>
  static void SaveArray(const std::string& filePath, const std::vector<T>& array, bool append = false) {
    Write(filePath, ToJsonArray(array), append);
  }
  template <class T>
  static T Load(const std::string& filePath) {  // an empty value when there is no such file
    return Exists(filePath) ? Parse<T>(Read(filePath)) : T();
  }
  template <class T>
  static std::vector<T> LoadArray(const std::string& filePath) {
    return Exists(filePath) ? FromJsonArrayWithWrapper<T>(Read(filePath)) : std::vector<T>();
  }

 private:
  static bool Exists(const std::string& filePath);
  static std::string Read(const std::string& filePath);
  static void Write(const std::string& filePath, const std::string& text, bool append);

  template <class T>
  static T Parse(const std::string& json) {
    T value{};
    if (!base::FromJsonValue(json, value)) throw base::FormatError("This is no JSON of the wanted kind.");
    return value;
  }
};

}  // namespace game
