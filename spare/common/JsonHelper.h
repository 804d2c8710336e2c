#pragma once
#include <string>
#include <vector>

#include "base/Errors.h"
#include "base/Record.h"

namespace game {

// Reads and writes records and lists of records as readable JSON files. Throws if the text is not valid JSON, or if the
// disk reports an error.
class JsonHelper {
 public:
  // Lists are written as an object with this single member.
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
  static std::vector<T> FromJsonArray(const std::string& json) {  // `json` contains only the list, without the wrapper
    return FromJsonArrayWithWrapper<T>("{ \"array\": " + json + "}");
  }
  template <class T>
  static std::vector<T> FromJsonArrayWithWrapper(const std::string& json) {
    return Parse<Wrapper<T>>(json).array;
  }

  // If `append` is true and the file already contains a value, Load and LoadArray can no longer read the file.
  template <class T>
  static void Save(const std::string& filePath, const T& item, bool append = false) {
    Write(filePath, base::JsonIndented(base::JsonOf(item)), append);
  }
  template <class T>
  static void SaveArray(const std::string& filePath, const std::vector<T>& array, bool append = false) {
    Write(filePath, ToJsonArray(array), append);
  }
  template <class T>
  static T Load(const std::string& filePath) {  // returns an empty value if the file does not exist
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
    if (!base::FromJsonValue(json, value)) throw base::FormatError("The JSON is invalid, or its type is wrong.");
    return value;
  }
};

}  // namespace game
