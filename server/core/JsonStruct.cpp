#include "server/core/JsonStruct.h"

#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>

#include <cmath>

#include "base/Errors.h"
#include "sdk/core/Crypto.h"

namespace server {
using google::protobuf::Struct;
using google::protobuf::Value;

static constexpr const char* bytesWrapper = "@nakamabytes";

Value WrapBytes(std::string_view bytes) {
  Value value;
  (*value.mutable_struct_value()->mutable_fields())[bytesWrapper].set_string_value(sdk::Crypto::ToBase64(bytes));
  return value;
}

bool TryUnwrapBytes(const Struct& structure, std::string& bytes) {
  bytes.clear();
  const auto& fields = structure.fields();
  const auto wrapped = fields.find(bytesWrapper);
  if (fields.size() != 1 || wrapped == fields.end() || !wrapped->second.has_string_value()) return false;
  std::string text = wrapped->second.string_value();
  std::erase_if(text, [](char letter) { return letter == ' ' || (letter >= '\t' && letter <= '\r'); });
  try {
    bytes = sdk::Crypto::FromBase64(text);
    return true;
  } catch (const base::InvalidData&) {
    return false;
  }
}

// Bytes are a text here, and what has no kind or is no number is null.
static void Adapt(Value& value) {
  const bool isNoNumber = value.has_number_value() && !std::isfinite(value.number_value());
  if (isNoNumber || value.kind_case() == Value::KIND_NOT_SET) value.set_null_value(google::protobuf::NULL_VALUE);
  if (value.has_list_value()) {
    for (Value& one : *value.mutable_list_value()->mutable_values()) Adapt(one);
  }
  if (!value.has_struct_value()) return;
  if (std::string bytes; TryUnwrapBytes(value.struct_value(), bytes)) {
    value.set_string_value(sdk::Crypto::ToBase64(bytes));
    return;
  }
  for (auto& [name, one] : *value.mutable_struct_value()->mutable_fields()) Adapt(one);
}

static std::string ToJson(const google::protobuf::Message& message) {
  std::string json;
  const auto status = google::protobuf::util::MessageToJsonString(message, &json);
  if (!status.ok()) throw base::InvalidData("The structure is no JSON: " + std::string(status.message()));
  return json;
}
template <class Message>
static Message FromJson(const std::string& json) {
  Message message;
  const auto status = google::protobuf::util::JsonStringToMessage(json, &message);
  if (!status.ok()) throw base::InvalidData("The JSON is no structure: " + std::string(status.message()));
  return message;
}

std::string JsonFromStruct(const Struct& structure) {
  Struct adapted = structure;
  for (auto& [name, value] : *adapted.mutable_fields()) Adapt(value);
  return ToJson(adapted);
}
Struct StructFromJson(const std::string& json) { return json.empty() ? Struct() : FromJson<Struct>(json); }

std::string JsonFromValue(const Value& value) {
  Value adapted = value;
  Adapt(adapted);
  return ToJson(adapted);
}
Value ValueFromJson(const std::string& json) { return FromJson<Value>(json.empty() ? "null" : json); }

}  // namespace server
