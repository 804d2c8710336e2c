#include "server/core/JsonStruct.h"

#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>

#include "base/Errors.h"
#include "sdk/core/Crypto.h"

namespace server {
using google::protobuf::Struct;
using google::protobuf::Value;

// Bytes come as an object with this one member, and are a text here. What has no kind is null.
static void Adapt(Value& value) {
  constexpr const char* wrapper = "@nakamabytes";
  if (value.kind_case() == Value::KIND_NOT_SET) value.set_null_value(google::protobuf::NULL_VALUE);
  if (value.has_list_value()) {
    for (Value& one : *value.mutable_list_value()->mutable_values()) Adapt(one);
  }
  if (!value.has_struct_value()) return;
  auto& fields = *value.mutable_struct_value()->mutable_fields();
  const auto bytes = fields.find(wrapper);
  if (fields.size() == 1 && bytes != fields.end() && bytes->second.has_string_value()) {
    const std::string text = bytes->second.string_value();
    try {
      sdk::Crypto::FromBase64(text);
      value.set_string_value(text);
      return;
    } catch (const base::InvalidData&) {
    }
  }
  for (auto& [name, one] : fields) Adapt(one);
}

std::string JsonFromStruct(const Struct& structure) {
  Value whole;
  for (const auto& [name, value] : structure.fields()) {
    Value& copy = (*whole.mutable_struct_value()->mutable_fields())[name] = value;
    Adapt(copy);
  }
  std::string json = "{}";
  if (!whole.has_struct_value()) return json;
  json.clear();
  const auto status = google::protobuf::util::MessageToJsonString(whole.struct_value(), &json);
  if (!status.ok()) throw base::InvalidData("The structure is no JSON: " + std::string(status.message()));
  return json;
}

Struct StructFromJson(const std::string& json) {
  Struct structure;
  if (!google::protobuf::util::JsonStringToMessage(json, &structure).ok()) structure.Clear();
  return structure;
}

}  // namespace server
