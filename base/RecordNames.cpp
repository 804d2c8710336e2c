#include "base/RecordNames.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace base::detail {
using Json = nlohmann::json;

static const FieldInfo* Find(const Record* record, const std::string& name) {
  for (; record; record = record->base) {
    const auto found = std::ranges::find(record->fields, name, &FieldInfo::name);
    if (found != record->fields.end()) return &*found;
  }
  return nullptr;
}

static void AddUnknown(const FieldType& type, const Json& json, const std::string& path,
                       std::vector<std::string>& unknown) {
  if (!json.is_structured()) return;
  if (type.isOptional) return AddUnknown(*type.element, json, path, unknown);
  for (const auto& [name, value] : json.items()) {
    const std::string place = json.is_array() ? path + "[" + name + "]" : path.empty() ? name : path + "." + name;
    if (type.element) {
      AddUnknown(*type.element, value, place, unknown);
    } else if (const FieldInfo* field = Find(type.record, name)) {
      AddUnknown(field->type(), value, place, unknown);
    } else if (type.record) {
      unknown.push_back(place);
    }
  }
}

std::vector<std::string> UnknownNames(const Record& record, std::string_view text) {
  std::vector<std::string> unknown;
  const FieldType type{.read = ReadRecord, .write = WriteRecord, .record = &record};
  AddUnknown(type, Json::parse(text, nullptr, false), "", unknown);
  return unknown;
}

}  // namespace base::detail
